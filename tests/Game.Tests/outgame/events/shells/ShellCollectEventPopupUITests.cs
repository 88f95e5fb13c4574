/*
 * Checks which text a failed claim leads to, from its error code and the state of the event
 * together.
 */
using Xunit;

public sealed class ShellCollectEventPopupUITests
{
    /// <summary>
    /// A closed event counts before NETWORK_ERROR, and an empty code is told like a missing answer.
    /// </summary>
    [Theory]
    [InlineData("ERR_EVENT_INACTIVE", true, true, "UI_EventNotActive_Info")]
    [InlineData("NETWORK_ERROR", false, true, "UI_EventNotActive_Info")]
    [InlineData("not_claimable", true, false, "UI_Claimed_Name")]
    [InlineData("NETWORK_ERROR", true, true, "event.no_server")]
    [InlineData("ERR_ODD", true, true, "UI_Auth_RequestFailed_Info")]
    [InlineData("", true, true, "event.no_server")]
    public void A_refusal_is_told_in_a_players_words(string code, bool isActive, bool isClaimable, string words) =>
        Assert.Equal(
            words,
            ShellCollectEventPopupUI.MapClaimErrorMessage(
                code,
                new() { EventActive = isActive, DailyBonusClaimable = isClaimable }
            )
        );
}
