/*
 * Follows one sign-in attempt from Begin through Mark to Finish and reads the one diagnostic line
 * that it logs. The first word of each attempt is the mode for Begin, and the second, if there is
 * one, picks the exception handed to Finish. The player's name is planted in every place that
 * could leak it.
 */
using OutGame.Auth;
using OutGame.Backend;
using Xunit;
using static OutGame.Auth.AuthAttemptDiagnostics;

public sealed class AuthAttemptDiagnosticsTests
{
    /// <summary>Enough to find out what went wrong, and nothing that tells who it was.</summary>
    [Theory]
    [InlineData("google_link", "mode=google_link outcome=success")]
    [InlineData("signin", "mode=apple_link outcome=success")]
    [InlineData("google_signin cancel", "outcome=canceled stage=NativeAuthorization failedStage=NativeAuthorization")]
    [InlineData("google_signin refusal", "outcome=failed stage=NativeAuthorization failedStage=NativeAuthorization")]
    [InlineData(
        "google_signin refusal",
        "error=InvalidOperationException > BackendApiException:http=400:CREDENTIAL_ALREADY_IN_USE trace="
    )]
    [InlineData("google_restore nothing", "outcome=no_data")]
    public void One_line_tells_how_it_went_and_not_who(string attempt, string told)
    {
        using GameDriver driver = GameDriver.Start("dim");
        var lines = new List<string>();
        driver.Log.Told = lines.Add;
        string[] words = attempt.Split(' ');
        AuthAttemptDiagnostics note = Begin(words[0], static () => "ann-the-brave");
        // With the mark after the loop this makes 41, more than the 32 steps that the trace keeps.
        for (int i = 0; i < 40; i++)
            note.Mark(Stage.CredentialValidation);
        note.Mark(Stage.NativeAuthorization);
        // The refusal wraps a backend error, so the line must show both types with the status and
        // code, but neither message.
        Exception? problem = words.ElementAtOrDefault(1) switch
        {
            "cancel" => new AuthCanceledException("ann-the-brave"),
            "refusal" => new InvalidOperationException(
                "ann-the-brave",
                new BackendApiException("x", 400, "CREDENTIAL_ALREADY_IN_USE", "ann-the-brave eyJtoken", null, null)
            ),
            "nothing" => new AuthExistingAccountNoDataException("ann-the-brave", false),
            _ => null,
        };
        note.Finish(problem);
        // A second Finish must write nothing, or Assert.Single below would find two lines.
        note.Finish(new InvalidOperationException("Too late."));
        string line = Assert.Single(lines, static line => line.StartsWith("[auth-diag-v1]", StringComparison.Ordinal));
        Assert.Contains(told, line);
        Assert.DoesNotContain("ann", line);
        Assert.DoesNotContain("eyJ", line);
        Assert.Equal(32, line.Split("trace=")[1].Split(" > ").Length);
    }
}
