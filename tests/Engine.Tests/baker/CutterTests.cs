/*
 * Checks that a picture's key is the same under English and German settings, since a key that
 * changed with the language would make finished pictures look outdated.
 */
using Xunit;

public sealed class CutterTests
{
    [Fact]
    public void A_finished_picture_stays_when_the_machine_speaks_another_language()
    {
        using var folder = new TestFolder();
        File.WriteAllText(folder["key.svg"], "<svg/>");
        var picture = new SourcePicture("icons/key", folder["key.svg"]);
        string key;
        using (new MachineLanguage("en-US"))
            key = Cutter.KeyOf(picture);
        using (new MachineLanguage("de-DE"))
            Assert.Equal(key, Cutter.KeyOf(picture));
    }
}
