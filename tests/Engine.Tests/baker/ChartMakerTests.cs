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
}
