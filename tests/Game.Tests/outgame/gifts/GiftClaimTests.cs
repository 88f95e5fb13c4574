/*
 * Checks that GiftClaim.GetErrorMessageKey turns a refusal, be it a sentence or a code, into a
 * text key, and FAILED_PRECONDITION into the one for unknown errors.
 */
using Xunit;

public sealed class GiftClaimTests
{
    [Theory]
    [InlineData(GiftRefusals.NotToday, "daily_gift_not_today")]
    [InlineData(GiftRefusals.AlreadyTaken, "daily_gift_already_claimed")]
    [InlineData("It's NOT TODAY's gift.", "daily_gift_not_today")]
    [InlineData("UNAUTHENTICATED", "daily_gift_unauthorized")]
    [InlineData("DAILY_GIFT_ALREADY_CLAIMED", "daily_gift_already_claimed")]
    [InlineData("FAILED_PRECONDITION", "daily_gift_unknown_error")]
    public void A_refusal_is_told_in_a_players_words(string code, string words) =>
        Assert.Equal(words, GiftClaim.GetErrorMessageKey(code));
}
