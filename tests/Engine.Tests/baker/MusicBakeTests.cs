using Xunit;

public sealed class MusicBakeTests
{
    /// <summary>All tracks together take a minute of work, so who tunes a drum must not wait for the flutes.</summary>
    [Fact]
    public void Only_tracks_in_which_a_changed_instrument_plays_are_made_anew()
    {
        using var folder = new TestFolder();
        foreach (string name in (string[])["drum", "flute"])
            File.WriteAllText(
                folder[$"{name}.track"],
                $"""
                tempo 120
                order A
                part tune {name}
                [A]
                chords | C |
                tune   | 1 |
                """
            );
        Assert.Equal((2, 2), Bake(drum: 100, reed: 3));
        Assert.Equal((2, 1), Bake(drum: 90, reed: 3));
        Assert.Equal((2, 0), Bake(drum: 90, reed: 3));
        // The reed is a part of the flute. No track speaks of it, so all are made.
        Assert.Equal((2, 2), Bake(drum: 90, reed: 2));

        (int All, int Made) Bake(int drum, int reed)
        {
            File.WriteAllText(
                folder["instruments.json"],
                $$"""
                { "sounds": {
                  "drum": { "layers": [{ "make": "drum", "pitch": {{drum}} }] },
                  "reed": { "layers": [{ "make": "saw", "pitch": {{reed}} }] },
                  "flute": { "layers": [{ "make": "sine", "pitch": 1 }, { "use": "reed" }] } } }
                """
            );
            return MusicBake.Run(folder.FullPath, new SoundFolder(folder.FullPath).parts, folder["baked"], program: "");
        }
    }
}
