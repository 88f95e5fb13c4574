/*
 * Checks how a refusal is sorted by its status, code and body.
 */
using OutGame.Backend;
using Xunit;

public sealed class BackendApiExceptionTests
{
    /// <summary>
    /// Status 401 makes it a matter of signing in, and the code alone doesn't. The words "feature
    /// flag" count in any case of letters, but only with FAILED_PRECONDITION, while
    /// "feature_disabled" counts with another code too.
    /// </summary>
    [Theory]
    [InlineData("FAILED_PRECONDITION", 400, "a Feature Flag is off", false, true)]
    [InlineData("INVALID_ARGUMENT", 400, "a feature flag is off", false, false)]
    [InlineData("ANY", 401, "feature_disabled", true, true)]
    [InlineData("unauthenticated", 400, "", false, false)]
    public void A_refusal_tells_whether_the_player_or_the_feature_is_the_reason(
        string code,
        int status,
        string body,
        bool isAuth,
        bool isFeatureOff
    )
    {
        var refusal = new BackendApiException("f", status, code, null, body, null);
        Assert.Equal(isAuth, refusal.IsAuthError);
        Assert.Equal(isFeatureOff, refusal.IsFeatureDisabledError);
        Assert.Equal(code, refusal.Message);
    }
}
