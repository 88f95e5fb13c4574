/*
 * Checks that a call unknown to the panel fails when it is parsed.
 */
using Xunit;

public sealed class CampCallTests
{
    [Fact]
    public void Only_what_the_panel_has_can_be_called() =>
        Assert.Throws<FormatException>(static () => CampCall.Parse("OnClick_OpenNothing"));
}
