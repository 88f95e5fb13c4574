using System.Text.Json;
using Engine;
using Xunit;

public sealed class ChartMakerTests
{
    [Fact]
    public void A_chart_can_be_read_wherever_it_was_written()
    {
        var score = new Score(File.ReadAllLines(Path.Combine(ContentFolder.Find(), "music", "song-prison.track")))
        {
            tempo = 112.5,
        };
        var maker = new ChartMaker(ChartLevel.Of(1), score, 60, new SeededChance(1));
        using var german = new MachineLanguage("de-DE");
        using JsonDocument chart = JsonDocument.Parse(maker.Write("music/song-prison"));
        Assert.Equal(score.tempo, chart.RootElement.GetProperty("approximateBpm").GetDouble());
    }

    [Fact]
    public void Foes_come_from_the_side_of_the_drum_that_leads_and_never_in_silence()
    {
        var score = new Score([
            "tempo 120",
            "beats 3",
            "order I A",
            "lead left right",
            "drum left tom pan=-0.5",
            "drum right tom pan=0.5",
            "[I]",
            "chords | C | C | C |",
            "[A]",
            "chords | C | C | C | C |",
            "left | xxx | . | x.. | . |",
            "right | . | xxx | . | x.. |",
        ]);
        var maker = new ChartMaker(ChartLevel.Of(4), score, 60, new SeededChance(1));
        using JsonDocument chart = JsonDocument.Parse(maker.Write("music/song-prison"));
        Assert.Equal(
            ["9 Left", "10 Left", "11 Left", "12 Right", "13 Right", "14 Right", "15 Left", "18 Right"],
            chart
                .RootElement.GetProperty("notes")
                .EnumerateArray()
                .Select(note => note.GetString()?.Replace(" double", ""))
        );
    }
}
