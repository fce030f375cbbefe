/*
 * Measures the way from a string to arranged lines in three cases: a text that changes each round,
 * in one of four languages; the same text set again; and single letters that are new each time.
 * Every benchmark keeps one TextLayout through all its rounds, so a round starts from what the
 * last one left there.
 */
#include "engine/text/glyph_atlas.h"
#include "engine/text/text_layout.h"

#include <benchmark/benchmark.h>
#include <string>

// About 200 characters each.
static const char* const paragraphs[] = {
    "Vera Lanza, <b>epic</b> negotiator, wants <color=#FF8000FF>1,240 gold</color> to open the jewellery shop on the "
    "corner. Send her a gift, a gun and two soldiers, and the whole street pays its debts to you before midnight "
    "comes!",
    "اشترِ المتجر مقابل 1,240 ذهبًا، ثم أرسل الزعيم إلى المدينة الآن قبل أن يصل رجال العائلة الأخرى إلى الشارع، واجمع "
    "المال من كل المحلات في الحي كل ساعة. العائلة القوية لا تنسى أصدقاءها ولا أعداءها أبدًا، والوقت يمر بسرعة في هذه.",
    "เจ้าพ่อต้องการที่ดินทั้งหมดในเมืองนี้ ผู้ยิ่งใหญ่ซื้อร้านที่มุมถนนแล้วกำลังเก็บเงินจากที่นั่นทุกชั่วโมง ส่งหัวหน้าของคุณไปที่ถนนก่อน"
    "ที่ครอบครัวอื่นจะมาถึง แล้วเปิดร้านเครื่องประดับที่ใหญ่ที่สุดในเมือง",
    "ファミリーのボスは街角の「宝石店」を買い取り、毎時間一千二百四十ゴールドを受け取る。カポを派遣し、敵の縄張りを奪い"
    "、屋敷"
    "を広げよう。真夜中までに通りの借金をすべて回収すれば、町はあなたのものになる。裏切り者には気をつけること。仲間に贈"
    "り物を渡すと"
    "忠誠心が上がり、戦いでは命を懸けて守ってくれる。警察の見回りが来る前に、金庫の中身を安全な場所へ移しておくのも忘れ"
    "ずに。"};

static void LayOutText(benchmark::State& state)
{
    TextFormat format;
    format.font = Fonts::Load("text");
    std::string text = paragraphs[state.range(0)];
    TextLayout layout;
    for (auto _ : state)
    {
        // Changes the last byte in every round, else Set would get the text it already has.
        text.back() = text.back() == '!' ? '?' : '!';
        layout.Set(text, format);
        layout.Arrange({0, 0}, {900, 400});
        benchmark::DoNotOptimize(layout.Info().lines.size());
    }
}
BENCHMARK(LayOutText)->ArgName("language")->DenseRange(0, 3)->Unit(benchmark::kMicrosecond);

static void LayOutUnchangedText(benchmark::State& state)
{
    TextFormat format;
    format.font = Fonts::Load("text");
    TextLayout layout;
    for (auto _ : state)
    {
        // Text, format and rectangle are those of the round before, so this is the price of
        // finding nothing to do.
        layout.Set(paragraphs[0], format);
        benchmark::DoNotOptimize(layout.Arrange({0, 0}, {900, 400}));
    }
}
BENCHMARK(LayOutUnchangedText);

// Each round draws letters that no page holds yet.
static void DrawNewGlyphs(benchmark::State& state)
{
    TextFormat format;
    format.font = Fonts::Load("text");
    TextLayout layout;
    char32_t first = state.range(0) ? 0x4E00 : 0x0400;
    char32_t next = first;
    for (auto _ : state)
    {
        // Writes the letter as UTF-8 by hand. Three bytes suit 0x0800 to 0xFFFF: 0x4E00 becomes E4
        // B8 80. Below that two are needed: 0x0400 becomes D0 80.
        std::string text{char(0xE0 | next >> 12), char(0x80 | (next >> 6 & 0x3F)), char(0x80 | (next & 0x3F))};
        if (next < 0x800)
            text = {char(0xC0 | next >> 6), char(0x80 | (next & 0x3F))};
        layout.Set(text, format);
        layout.Arrange({0, 0}, {900, 400});
        ++next;
    }
}
// A fixed count keeps the letters in one script: 250 from 0x0400 end at 0x04F9, still Cyrillic.
BENCHMARK(DrawNewGlyphs)->ArgName("chinese")->Arg(0)->Iterations(250)->Unit(benchmark::kMicrosecond);
// 4000 from 0x4E00 end at 0x5D9F, still among the Chinese characters.
BENCHMARK(DrawNewGlyphs)->ArgName("chinese")->Arg(1)->Iterations(4000)->Unit(benchmark::kMicrosecond);
