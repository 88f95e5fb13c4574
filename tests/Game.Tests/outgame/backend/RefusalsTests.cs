/*
 * Checks which sentence the player reads for a refusal code, once after a wish and once after a
 * purchase. Each row gives the code and the text keys expected for both, which are looked up in
 * the running game and compared with the message on the screen.
 */
using Engine;
using OutGame.Backend;
using Xunit;

public sealed class RefusalsTests
{
    const string Limit = "ERR_PURCHASE_LIMIT",
        Unheard = "ERR_NEVER_HEARD_OF";

    /// <summary>Who has paid wants to know whether his gems are gone.</summary>
    [Theory]
    [InlineData(Limit, "refused." + Limit, "refused." + Limit)]
    [InlineData("ERR_NOT_ENOUGH_PEBBLES", "refused.short", "refused.short")]
    [InlineData(Unheard, Refusals.Failed, Refusals.NotPaid)]
    [InlineData("", Refusals.Failed, Refusals.NotPaid)]
    [InlineData(null, Refusals.Failed, Refusals.Unanswered)]
    public void Each_refusal_is_told_in_a_sentence(string? reason, string wish, string purchase)
    {
        using var driver = GameDriver.Start("ground");
        Refusals.Tell(reason);
        Assert.Equal(Game.Of<Texts>().Get(wish), driver.Message);
        // Only here does null differ from an unknown or empty code: a purchase without an answer
        // has a sentence of its own.
        Refusals.TellUnpaid(reason);
        Assert.Equal(Game.Of<Texts>().Get(purchase), driver.Message);
    }
}
