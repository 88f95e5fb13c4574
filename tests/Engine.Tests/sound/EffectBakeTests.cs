/*
 * Bakes the same one-sound folder twice, first under the invariant culture and then under German,
 * and expects the second run to count the sound but make nothing new.
 */
using System.Globalization;
using Xunit;

public sealed class EffectBakeTests
{
    [Fact]
    public void A_finished_sound_stays_when_the_machine_speaks_another_language()
    {
        using var folder = new TestFolder();
        File.WriteAllText(
            folder["bells.json"],
            """{ "loudness": -20.5, "sounds": { "ring": { "layers": [{ "make": "bell", "pitch": 880 }] } } }"""
        );
        CultureInfo own = CultureInfo.CurrentCulture;
        try
        {
            CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
            Assert.Equal((1, 1), Bake());
            // German writes -20.5 with a comma, so a check that rests on numbers formatted by the
            // current culture would take the sound for a changed one.
            CultureInfo.CurrentCulture = new("de-DE");
            Assert.Equal((1, 0), Bake());
        }
        finally
        {
            CultureInfo.CurrentCulture = own;
        }

        (int All, int Made) Bake() => EffectBake.Run(new SoundFolder(folder.FullPath), folder["baked"], "");
    }
}
