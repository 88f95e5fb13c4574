/*
 * Makes charts out of scores and compares the JSON with what the score says. A fixed seed keeps
 * the chance in the maker the same at each run, so that exact notes can be expected. Two tests
 * call Write on a maker in memory, and the last calls Run on a planted content folder and looks at
 * the files it leaves.
 */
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
        // German writes 112.5 with a comma, and a chart with "112,5" in it would be no proper
        // JSON.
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

    /// <summary>Players have records in the others, and with other foes nobody may be able to beat them.</summary>
    [Fact]
    public void Only_the_songs_that_are_named_get_new_charts()
    {
        using var folder = new TestFolder();
        foreach (string part in (string[])["festival", "music"])
            Directory.CreateDirectory(folder[part]);
        foreach (string song in (string[])["prison", "gate"])
            File.Copy(
                Path.Combine(ContentFolder.Find(), "music", $"song-{song}.track"),
                folder[$"music/song-{song}.track"]
            );
        File.WriteAllText(
            folder["festival/moon-collect.json"],
            """
            { "songs": [
              { "songId": "prison", "playbackEndSeconds": 60, "difficulties": [{ "level": 1, "chart": "prison-1" }] },
              { "songId": "gate", "playbackEndSeconds": 60, "difficulties": [{ "level": 1, "chart": "gate-1" }] } ] }
            """
        );
        ChartMaker.Run(folder.FullPath, ["gate"]);
        // The prison song is in the same list but gets no file.
        Assert.Equal(["gate-1.json"], Directory.GetFiles(folder["festival/charts"]).Select(Path.GetFileName));
        // A name that no song has is refused.
        Assert.Throws<FormatException>(() => ChartMaker.Run(folder.FullPath, ["gates"]));
    }
}
