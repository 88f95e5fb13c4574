using Engine;
using OutGame.Analytics;

namespace OutGame.Auth;

/// <summary>
/// Lets the player sign in with his browser. One page is open at a time, and the game never waits longer than it is
/// told.
/// </summary>
public static class GoogleCredentialManagerSignIn
{
    public const string CommitPending = "auth_commit_pending",
        CommitTimeout = "firebase_commit_timeout";

    public static readonly TimeSpan Longest = TimeSpan.FromSeconds(IdentityBeginLoginResponse.WaitSeconds);

    /// <summary>Why the last attempt has failed, for others who build on the game; null if it hasn't.</summary>
    public static string? LastErrorCode
    {
        get => Game.Own<Request>().LastErrorCode;
        internal set => Game.Own<Request>().LastErrorCode = value;
    }

    /// <summary>Opens the page, and returns the proof for the server.</summary>
    /// <exception cref="AuthCommitPendingException">Another page is open.</exception>
    /// <exception cref="AuthNativeCallbackTimeoutException">The player has not come back in time.</exception>
    /// <exception cref="AuthCanceledException">The player has closed the page.</exception>
    /// <exception cref="GoogleSignInException">Anything else.</exception>
    internal static async Task<string> RequestIdTokenAsync(ILoginPage page, IdentityBeginLoginResponse where)
    {
        Request request = Game.Own<Request>();
        if (request.IsOpen)
            throw new AuthCommitPendingException("Google authorization is already pending.");
        request.IsOpen = true;
        using var ends = new CancellationTokenSource();
        LoginWait wait = LoginWait.Show(ends.Cancel);
        RetentionTelemetry.BeginExternalFlow();
        try
        {
            var texts = Game.Of<Texts>();
            string language = texts.Language;
            string goodbye = texts.Get("login.goodbye");
            // Runs beside the game, which would stand still while the first page is made. The page has the same time
            // limit, but it may hang.
            LoginOutcome outcome = await SideWork
                .Run(() => page.Prove(where, language, goodbye, ends.Token))
                .Unwrap()
                .WaitAsync(Longest, Game.Current.Clock, ends.Token);
            return outcome.End switch
            {
                LoginEnd.Proved when outcome.Text.Length > 0 => outcome.Text,
                LoginEnd.Proved => throw Fail("empty_id_token"),
                LoginEnd.Cancelled => throw new OperationCanceledException(),
                LoginEnd.TookTooLong => throw new TimeoutException(),
                _ => throw Fail("page_failed", outcome.Text),
            };
        }
        catch (OperationCanceledException problem)
        {
            request.LastErrorCode = "canceled";
            throw new AuthCanceledException("The player has closed the page.", problem);
        }
        catch (TimeoutException)
        {
            request.LastErrorCode = "native_timeout";
            throw new AuthNativeCallbackTimeoutException("Google native authorization timed out.");
        }
        finally
        {
            RetentionTelemetry.EndExternalFlow();
            request.IsOpen = false;
            // From now on the page can no longer answer, even if the player finishes it.
            ends.Cancel();
            wait.Hide();
        }

        GoogleSignInException Fail(string code, string detail = "")
        {
            Log.Warning($"[login] the page has failed: {code} {detail}");
            request.LastErrorCode = code;
            return new(code, "Google native authorization failed.");
        }
    }

    sealed class Request
    {
        public bool IsOpen { get; set; }
        public string? LastErrorCode { get; set; }
    }
}
