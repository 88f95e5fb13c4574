/*
 * Bakes a folder with one bell into "baked" again and again and looks at the two numbers that come
 * back: how many sounds there are and how many were made this time. WriteBell changes the recipe
 * by its pitch, and Bake reads the sound folder anew at each call, so a second bake sees the new
 * text.
 */
using Xunit;

public sealed class EffectBakeTests : IDisposable
{
    readonly TestFolder _folder = new();

    public void Dispose() => _folder.Dispose();

    [Fact]
    public void A_finished_sound_stays_when_the_machine_speaks_another_language()
    {
        WriteBell(880);
        using (new MachineLanguage("en-US"))
            Assert.Equal((1, 1), Bake());
        using (new MachineLanguage("de-DE"))
            Assert.Equal((1, 0), Bake());
    }

    [Fact]
    public void What_a_stopped_bake_has_left_is_not_taken_for_the_sound_of_the_old_recipe()
    {
        string index = _folder["baked/index.json"];
        WriteBell(880);
        Bake();
        string before = File.ReadAllText(index);
        WriteBell(440);
        Bake();
        // As if that one had been stopped before its last step, which is to write the index.
        File.WriteAllText(index, before);
        // The old index speaks of the 880 bell while the sound on disk is the 440 one. Its time
        // now shows that it is older than that sound.
        File.SetLastWriteTimeUtc(index, DateTime.UtcNow.AddMinutes(-1));
        WriteBell(880);
        // The recipe fits the index again, yet the sound has to be made.
        Assert.Equal((1, 1), Bake());
    }

    [Fact]
    public void A_game_that_starts_meanwhile_reads_the_whole_old_index()
    {
        string index = _folder["baked/index.json"];
        WriteBell(880);
        Bake();
        string before = File.ReadAllText(index);
        using var reader = new StreamReader(
            new FileStream(index, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete)
        );
        WriteBell(440);
        Bake();
        // The reader was opened before the second bake, so it gets the old text if the index is
        // replaced, and fails if it is written over in place.
        Assert.Equal(before, reader.ReadToEnd());
        Assert.NotEqual(before, File.ReadAllText(index));
    }

    [Theory]
    [InlineData("a", true)]
    [InlineData("a o", false)]
    [InlineData("own", false)]
    public void A_throat_shouts_one_vowel(string vowel, bool isRight)
    {
        File.WriteAllText(_folder["ann.json"], $$"""{ "voice": { "vowel": "{{vowel}}" }, "sounds": {} }""");
        Assert.Equal(isRight, new SoundFolder(_folder.FullPath).mistakes.Count == 0);
    }

    void WriteBell(int pitch) =>
        File.WriteAllText(
            _folder["bells.json"],
            $$"""
            { "loudness": -20.5, "sounds": { "ring": { "layers": [{ "make": "bell", "pitch": {{pitch}} }] } } }
            """
        );

    (int All, int Made) Bake() => EffectBake.Run(new SoundFolder(_folder.FullPath), _folder["baked"], "");
}
