/*
 * Builds a short record of one sign-in attempt and writes it to the log as a single line at its
 * end. Begin creates the note or gives null, so callers reach it through a null check. Mark,
 * Session, Warning and Capture then add to the trace and to the first error, and Finish writes all
 * of it and closes the note. These calls run through Note, which swallows exceptions and ignores
 * whatever comes after Finish. Exceptions are reduced to type names, HTTP states and known markers
 * before they are kept.
 */
using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;
using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Notes how one attempt to sign in went, so that a failure can be explained. It writes one line into the local log,
/// without names and tokens, and with no more of a message than the markers below. It never disturbs the sign-in.
/// </summary>
public sealed class AuthAttemptDiagnostics
{
    /// <summary>
    /// MostDescribed bounds both the exceptions described and those waiting for it. LongestMessage
    /// bounds the text that the marker patterns have to search.
    /// </summary>
    const int MostEntries = 32,
        MostDescribed = 8,
        LongestDescription = 160,
        LongestError = 900,
        LongestMessage = 16_384;
    /// <summary>
    /// None is also the sign that no error has been captured yet, so Describe must never return it.
    /// </summary>
    const string None = "none",
        OtherMode = "apple_link";

    /// <summary>
    /// The names go into the log as they stand. SessionCheck is the value zero, so an error before
    /// the first Mark is reported under it.
    /// </summary>
    public enum Stage
    {
        SessionCheck,
        TransitionBegin,
        ServiceEntry,
        PlatformCheck,
        NativeAuthorization,
        CredentialValidation,
        CurrentAccountCheck,
        PreflightIdentity,
        PreflightSummary,
        PreflightDataCheck,
        CredentialCreation,
        FirebaseLink,
        FirebaseSignIn,
        TargetUidCheck,
        BuildResult,
        TokenWarmup,
        UidCheck,
        ServerAudit,
        RuntimeUpdate,
        LocalSave,
        LinkFinalize,
    }

    /// <summary>What a player does with each login, such as google_link.</summary>
    static readonly IReadOnlyList<string> _modes =
    [
        .. from provider in Enum.GetValues<AuthProviderType>()
        where AuthService.HasLogin(provider)
        from what in (string[])["signin", "restore", "link"]
        select $"{AuthService.MapFirebaseProvider(provider)}_{what}",
    ];

    /// <summary>
    /// Each marker is put into a pattern unescaped, so a new one should hold only letters, digits
    /// and underscores.
    /// </summary>
    static readonly IReadOnlyList<string> _markers =
    [
        "INVALID_IDP_RESPONSE",
        "INVALID_OAUTH_RESPONSE",
        "MISSING_OR_INVALID_NONCE",
        "INVALID_CREDENTIAL",
        "INVALID_ID_TOKEN",
        "TOKEN_EXPIRED",
        "USER_DISABLED",
        "USER_NOT_FOUND",
        "OPERATION_NOT_ALLOWED",
        "CREDENTIAL_ALREADY_IN_USE",
        "EMAIL_EXISTS",
        "ACCOUNT_EXISTS_WITH_DIFFERENT_CREDENTIAL",
        "NETWORK_REQUEST_FAILED",
        "TOO_MANY_ATTEMPTS_TRY_LATER",
        "APP_CHECK_REQUIRED",
        "UNAUTHENTICATED",
        "PERMISSION_DENIED",
        "UNAVAILABLE",
        "DEADLINE_EXCEEDED",
        "INTERNAL_ERROR",
        "INVALID_CERT_HASH",
        "INVALID_OAUTH_CLIENT_ID",
        "UNAUTHORIZED_DOMAIN",
        "WEB_INTERNAL_ERROR",
        "WEB_NETWORK_REQUEST_FAILED",
        "invalid_client",
        "invalid_grant",
    ];

    readonly string _attempt = Guid.NewGuid().ToString("N"),
        _uidHash,
        _mode;
    readonly TimeSpan _begun = Game.Current.Clock.SinceStart;
    readonly Queue<string> _trace = [];
    Stage _stage;
    string _firstError = None,
        _failedStage = None;
    bool _finished;

    AuthAttemptDiagnostics(string mode, string? uid)
    {
        // Free text never reaches the log as a mode: what isn't listed is written as OtherMode.
        _mode = _modes.Contains(mode) ? mode : OtherMode;
        _uidHash = HashUid(uid);
    }

    long ElapsedMilliseconds => (long)(Game.Current.Clock.SinceStart - _begun).TotalMilliseconds;

    /// <summary>Null when nothing can be noted.</summary>
    public static AuthAttemptDiagnostics? Begin(string mode, Func<string?> getUid)
    {
        // The uid is looked up inside the try, so a lookup that throws costs the note and not the
        // sign-in.
        try
        {
            return new(mode, getUid());
        }
        catch (Exception)
        {
            return null;
        }
    }

    public void Mark(Stage stage) =>
        Note(() =>
        {
            // The stage stays until the next Mark, and errors and warnings in between are reported
            // under it.
            _stage = stage;
            Append(string.Create(CultureInfo.InvariantCulture, $"{stage}@{ElapsedMilliseconds}ms"));
        });

    /// <summary>Notes who is signed in at this moment.</summary>
    public void Session(Func<IdentityUser?> getUser) =>
        Note(() =>
        {
            // Without a user the entry still appears, with present=False, an empty anonymous value
            // and uid_sha256=none.
            IdentityUser? user = getUser();
            Append(
                $"session present={user is not null} anonymous={user?.IsAnonymous} "
                    + $"apple={Has(AuthProviderType.Apple)} google={Has(AuthProviderType.Google)} "
                    + $"uid_sha256={HashUid(user?.UserId)}"
            );

            bool Has(AuthProviderType provider) =>
                user?.ProviderData.Any(login => login.ProviderId == AuthService.MapFirebaseProvider(provider)) == true;
        });

    /// <summary>Only the first error counts, since the others follow from it.</summary>
    public void Capture(Exception exception) =>
        Note(() =>
        {
            // AccountLogins captures a failure and then passes the same one to Finish; the second
            // call ends here. The failed stage is frozen with the error, even if later marks move
            // on.
            if (_firstError != None)
                return;
            _firstError = Describe(exception);
            _failedStage = $"{_stage}";
        });

    /// <summary>Notes an error after which the attempt goes on.</summary>
    public void Warning(Exception exception) => Note(() => Append($"warning:{_stage}:{Describe(exception)}"));

    /// <param name="exception">Null after a success.</param>
    public void Finish(Exception? exception)
    {
        // This has to come before the note is closed, or Note would drop the error.
        if (exception is not null)
            Capture(exception);
        Note(() =>
        {
            // Set before the line is written, so a second Finish writes nothing, even when the
            // first one threw on the way.
            _finished = true;
            Log.Info(
                string.Create(
                    CultureInfo.InvariantCulture,
                    $"[auth-diag-v1] attempt={_attempt} uid_sha256={_uidHash} mode={_mode} "
                        + $"outcome={Outcome(exception)} stage={_stage} failedStage={_failedStage} "
                        + $"elapsedMs={ElapsedMilliseconds} "
                )
                    + string.Create(
                        CultureInfo.InvariantCulture,
                        $"utc={Game.Current.Clock.GetUtcNow().UtcDateTime:O} app={Engine.Application.Version} "
                            + $"net={NetConnectivity.Reach} focused={Game.Current.Application.HasFocus} "
                            + $"error={_firstError} trace={string.Join(" > ", _trace)}"
                    )
            );
        });
    }

    /// <summary>
    /// The same uid gives the same 64 hex digits in every attempt, so lines of one account can be
    /// matched without its id.
    /// </summary>
    static string HashUid(string? uid) =>
        string.IsNullOrEmpty(uid) ? None : Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(uid)));

    /// <summary>
    /// Judges only the outermost exception. A TaskCanceledException is an
    /// OperationCanceledException, so it counts as canceled, even if a timeout caused it.
    /// </summary>
    static string Outcome(Exception? exception) =>
        exception switch
        {
            null => "success",
            AuthCanceledException or OperationCanceledException => "canceled",
            LinkConflictException => "conflict",
            AuthCommitPendingException => "pending",
            AuthCommitTimeoutException or AuthNativeCallbackTimeoutException => "timeout",
            AuthExistingAccountNoDataException => "no_data",
            _ => "failed",
        };

    /// <summary>
    /// Only what the action throws while it runs is caught, so it must not be an async lambda.
    /// </summary>
    void Note(Action note)
    {
        if (_finished)
            return;
        try
        {
            note();
        }
        catch (Exception)
        {
            // A sign-in must not fail because of a note.
        }
    }

    void Append(string entry)
    {
        // The oldest entry makes room: the 33rd pushes out the first, and the trace keeps the
        // steps nearest to the end.
        if (_trace.Count == MostEntries)
            _trace.Dequeue();
        _trace.Enqueue(entry);
    }

    static string Describe(Exception exception)
    {
        var described = new List<string>();
        // A queue puts outer exceptions before inner ones, level by level, so the limit cuts off
        // the deepest.
        var waiting = new Queue<Exception>([exception]);
        while (described.Count < MostDescribed && waiting.TryDequeue(out Exception? next))
        {
            described.Add(DescribeOne(next));
            // With 100 inner exceptions in an AggregateException, eight are queued and seven
            // described, since the outer one has taken the first place.
            foreach (Exception inner in InnerOf(next))
                if (waiting.Count < MostDescribed)
                    waiting.Enqueue(inner);
        }
        return Cut(string.Join(" > ", described), LongestError);
    }

    static IReadOnlyList<Exception> InnerOf(Exception exception)
    {
        // InnerException of an AggregateException is only the first of its list, so the whole list
        // is taken.
        if (exception is AggregateException all)
            return all.InnerExceptions;
        return exception.InnerException is { } inner ? [inner] : [];
    }

    static string DescribeOne(Exception exception)
    {
        var text = new StringBuilder(exception.GetType().Name);
        if (exception is BackendApiException refusal)
            text.Append(CultureInfo.InvariantCulture, $":http={refusal.HttpStatus}");
        if (exception is BackendCallException failure)
            text.Append(CultureInfo.InvariantCulture, $":http={failure.HttpStatus}");
        // The code is searched along with the message. As it stands last, a message that fills the
        // limit cuts it off.
        string message = Cut($"{exception.Message} {(exception as BackendApiException)?.Code}", LongestMessage);
        // The message itself is never kept. The lookarounds demand a whole marker:
        // WEB_INTERNAL_ERROR doesn't also count as INTERNAL_ERROR, because an underscore precedes
        // it. A refusal may end up as BackendApiException:http=409:CREDENTIAL_ALREADY_IN_USE.
        foreach (string marker in _markers)
            if (Regex.IsMatch(message, $"(?<![A-Z0-9_]){marker}(?![A-Z0-9_])"))
                text.Append(':').Append(marker);
        return Cut(text.ToString(), LongestDescription);
    }

    static string Cut(string text, int longest) => text.Length > longest ? text[..longest] : text;
}
