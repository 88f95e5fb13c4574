/*
 * Checks which text a refused name gets. Each case builds the exception of a failed rename from an
 * error code, a response body and the written name, sets the release channel and compares the key
 * of the hint. Status and message are the same throughout, so they can't explain a difference.
 */
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

public sealed class NameHintTests
{
    /// <summary>The first reason that fits counts, and a code counts only if it is written exactly like this.</summary>
    [Theory]
    [InlineData("ALREADY_EXISTS", "", "José", "live", "profile_name_taken")]
    [InlineData("X", "\"code\":\"DISPLAY_NAME_TAKEN\"", "José", "live", "profile_name_taken")]
    [InlineData("X", "\"code\": \"DISPLAY_NAME_TAKEN\"", "José", "live", "profile_name_update_failed")]
    [InlineData("INVALID_ARGUMENT", "\"code\":\"DISPLAY_NAME_TOO_SHORT\"", "a", "live", "profile_name_too_short")]
    [InlineData("INVALID_ARGUMENT", "\"code\":\"DISPLAY_NAME_TOO_LONG\"", "a", "live", "profile_name_too_long")]
    [InlineData("X", "\"code\":\"DISPLAY_NAME_INSUFFICIENT_STARGEM\"", "a", "live", "UI_InsufficientShineCrystal_Info")]
    [InlineData("FAILED_PRECONDITION", "too few stargems", "a", "live", "UI_InsufficientShineCrystal_Info")]
    [InlineData("INVALID_ARGUMENT", "", "a b", "live", "profile_name_no_whitespace")]
    [InlineData(
        "INVALID_ARGUMENT",
        "\"code\":\"DISPLAY_NAME_INVALID_CHARS\"",
        "Имя",
        "qa",
        "profile_name_extended_requires_dev"
    )]
    [InlineData("INVALID_ARGUMENT", "\"code\":\"DISPLAY_NAME_INVALID_CHARS\"", "Имя", "live", "profile_name_refused")]
    [InlineData("INVALID_ARGUMENT", "", "Arin", "qa", "profile_name_invalid_chars")]
    public void Each_refusal_has_its_words(string code, string body, string name, string channel, string hint)
    {
        using var driver = GameDriver.Start("dim");
        // Has to be set before the hint is asked for: the same refusal of "Имя" gives one text on
        // "qa" and another on "live".
        ReleaseChannelContext.ApplyFromDto(new() { releaseChannel = channel });
        // One space after the colon is enough to miss the code, which leaves the general failure.
        // With an empty body the name itself is examined, so "a b" is told about its space.
        Assert.Equal(
            hint,
            NameHint.Of(new BackendApiException("profileUpdateDisplayName", 400, code, "", body, null), name).Key
        );
    }
}
