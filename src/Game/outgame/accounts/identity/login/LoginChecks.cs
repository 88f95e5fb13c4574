using Engine;
using OutGame.Backend;
using static OutGame.Auth.AuthAttemptDiagnostics;

namespace OutGame.Auth;

/// <summary>
/// What is checked around a sign-in with a login: that the player is still the same, and that the login opens the
/// account he wants.
/// </summary>
static class LoginChecks
{
    static readonly TimeSpan _summaryLimit = TimeSpan.FromSeconds(15);

    /// <summary>Finds the account that the login opens, and refuses it if the player needs another one.</summary>
    public static async Task<string> FindTarget(
        IdentityLoginRequest login,
        LoginWish wish,
        string? source,
        AuthAttemptDiagnostics? note
    )
    {
        note?.Mark(Stage.PreflightIdentity);
        IdentityLoginResponse found = await Look(login);
        EnsureUnchanged(source);
        if (wish.ExactUid is { } known && found.uid != known)
            throw new AuthExistingAccountPreflightException("Please select the previously used account.")
            {
                IsWrongAccount = true,
            };
        if (wish.SourceUid is { } left)
            await EnsureHoldsGame(found, left, note);
        return found.uid;
    }

    /// <summary>Another account may have been signed in during a wait.</summary>
    public static void EnsureUnchanged(string? source)
    {
        if (IdentityService.LiveUid != source)
            throw new InvalidOperationException("Authentication source session changed.");
    }

    /// <summary>
    /// The same for a change to another account, after which the player reads that its data could not be checked.
    /// </summary>
    public static void EnsureSource(string source)
    {
        if (IdentityService.LiveUid != source)
            throw new AuthExistingAccountPreflightException(
                "Firebase source session changed during existing-account preflight."
            );
    }

    /// <param name="expected">Null for any account.</param>
    public static void EnsureTarget(string? expected, string? uid)
    {
        if (expected is not null && expected != uid)
            throw new AuthExistingAccountPreflightException(
                "Committed Firebase UID did not match the preflight target UID."
            )
            {
                IsWrongAccount = true,
            };
    }

    /// <summary>Finds the account of a login. No account is made by looking.</summary>
    static async Task<IdentityLoginResponse> Look(IdentityLoginRequest login)
    {
        try
        {
            return await IdentityService.Ask<IdentityLoginResponse>(
                BackendEndpoints.FunctionsBaseUrl,
                "identityFindLogin",
                login,
                CancellationToken.None
            );
        }
        catch (BackendApiException refusal) when (refusal.Code == "USER_NOT_FOUND")
        {
            throw new AuthExistingAccountNoDataException("There is no account for this login.", hasLinkedAuth: false);
        }
        catch (Exception problem) when (problem is BackendApiException or BackendCallException)
        {
            throw new AuthExistingAccountPreflightException(
                "The account of this login could not be looked at.",
                problem
            );
        }
    }

    static async Task EnsureHoldsGame(IdentityLoginResponse found, string source, AuthAttemptDiagnostics? note)
    {
        note?.Mark(Stage.PreflightSummary);
        RestorableAccountSummaryResponse summary;
        using (var limit = new CancellationTokenSource(_summaryLimit, Game.Current.Clock))
            try
            {
                summary = await new FirebaseBackendAuthClient().GetRestorableAccountSummaryWithIdTokenAsync(
                    found.idToken,
                    limit.Token
                );
            }
            catch (Exception problem)
            {
                throw new AuthExistingAccountPreflightException("Existing account authority summary failed.", problem);
            }
        EnsureSource(source);
        note?.Mark(Stage.PreflightDataCheck);
        if (!OtherAccount.HasGame(summary))
            throw new AuthExistingAccountNoDataException(
                "The account of this login holds no game.",
                summary.hasLinkedAuth
            );
    }
}
