/*
 * Computes the key of one picture under two cultures and expects the same text, since a
 * culture-dependent key would make finished pictures look outdated.
 */
using System.Globalization;
using Xunit;

public sealed class CutterTests
{
    [Fact]
    public void A_finished_picture_stays_when_the_machine_speaks_another_language()
    {
        string file = Path.GetTempFileName();
        var picture = new SourcePicture("icons/key", file);
        CultureInfo own = CultureInfo.CurrentCulture;
        try
        {
            CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
            string key = Cutter.KeyOf(picture);
            // German writes a decimal comma, so a number formatted by the current culture would
            // change the key.
            CultureInfo.CurrentCulture = new("de-DE");
            Assert.Equal(key, Cutter.KeyOf(picture));
        }
        finally
        {
            CultureInfo.CurrentCulture = own;
            File.Delete(file);
        }
    }
}
