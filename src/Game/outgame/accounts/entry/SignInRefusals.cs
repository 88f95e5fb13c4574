using Engine;

namespace OutGame.Auth;

/// <summary>
/// The ways in which a sign-in ends before the player is let in. Each tells him why, and gives the result of the
/// sign-in.
/// </summary>
sealed class SignInRefusals(AuthManager auth, EntryWish wish)
{
    AutoSignInResult Again => wish.IsAuto ? AutoSignInResult.RetryableFailure : AutoSignInResult.Failed;

    /// <summary>The game and the identity service don't agree on who plays.</summary>
    public AccountEnd<AutoSignInResult> Unstable(string what, string reason) =>
        Refuse("signin.unstable", $"broken auth state ({what})").GiveUp(reason);

    public AccountEnd<AutoSignInResult> WrongAccount() =>
        Refuse("signin.wrong_account", "account transition target mismatch").GiveUp("finalize_target_mismatch");

    /// <summary>The account could not be kept, though it was to be saved from its deletion.</summary>
    public AccountEnd<AutoSignInResult> NotRecovered() => Refuse("signin.not_recovered", failure: null);

    /// <summary>
    /// Null when the needed save is there. Otherwise the change goes on, or the next start would lead the player to a
    /// new hero in an empty camp.
    /// </summary>
    public AccountEnd<AutoSignInResult>? NoSave(PullAtBootResult? pulled)
    {
        if (pulled is { forceCloudPull: true, appliedFullSnapshot: false })
            return Refuse("signin.no_save", "restore cloud snapshot not applied");
        if (wish.NeedsSaveOfServer && pulled is not { forceCloudPull: true })
            return Refuse("signin.no_save", failure: null);
        return null;
    }

    /// <summary>The player has begun to change his account meanwhile. The next try comes after that.</summary>
    public AccountEnd<AutoSignInResult> Overtaken() =>
        Refuse("UI_Auth_RequestAlreadyInFlight_Info", "another account transition has begun") with
        {
            Outcome = Again,
        };

    /// <summary>Only the connection is missing, so a change of the account isn't given up.</summary>
    public AccountEnd<AutoSignInResult> NoServer()
    {
        string told = auth.Tell(AuthUiMessages.InternetConnectionRequired);
        Fail(SignInFinalization.NeedsNetwork);
        return new(Again, told);
    }

    public AccountEnd<AutoSignInResult> Failure(string message)
    {
        string told = auth.Tell(wish.IsAuto ? "UI_Auth_AutoSignInFailedShort_Info" : "UI_Auth_SignInFailedShort_Info");
        Fail(message);
        SignInEvents.TellFailure(wish.Player.Provider, wish.IsAuto, message);
        return new(AutoSignInResult.Failed, told);
    }

    /// <param name="status">What the player reads.</param>
    /// <param name="failure">
    /// What listeners are told. Null for what only happens while an account is saved from its deletion: the title then
    /// asks its question again.
    /// </param>
    AccountEnd<AutoSignInResult> Refuse(string status, string? failure)
    {
        Log.Warning($"[auth] nobody is let in: {status}");
        string told = auth.Tell(status);
        if (failure is not null)
            Fail(failure);
        return new(AutoSignInResult.Failed, told);
    }

    void Fail(string failure)
    {
        if (wish.IsOfPlayingGuest)
            Log.Warning($"[DEFERRED-GUEST] no account yet: {failure}");
        else
            auth.RaiseSignInFailed(failure, wish.IsAuto);
    }
}
