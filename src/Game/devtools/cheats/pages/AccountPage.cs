/*
 * Draws the cheats that reset the account or restart the game as after a change of account, folded
 * away behind a button until someone opens them. Write acts on a press in the same pass that draws
 * the button. The dangerous buttons share one TwoPresses, so a first press on one of them cancels
 * a first press on another. The reset runs on as a task after the panel has closed and reports
 * through the panel's status.
 */
using Engine;
using OutGame.Auth;

/// <summary>Cheats that can't be undone: they reset the account or a part of it.</summary>
public sealed class AccountPage : CheatPage
{
    bool _isOpen,
        _isResetting;

    public override CheatCategory Category => CheatCategory.Account;

    /// <summary>
    /// Made on first use and then kept, so a first press in one writing is still known in the next.
    /// </summary>
    TwoPresses Danger => field ??= new(Clock);

    /// <summary>
    /// Whoever comes back has to open the section and press twice again. _isResetting stays as it
    /// is, because a reset may still be running.
    /// </summary>
    public override void Leave()
    {
        _isOpen = false;
        Danger.Disarm();
    }

    public override void Write(CheatPanel panel)
    {
        panel.Title("cheat.account");
        panel.Note("cheat.account.about");
        if (panel.Button(_isOpen ? "cheat.account.close" : "cheat.account.open"))
        {
            _isOpen = !_isOpen;
            // A first press from before the section was folded must not count once it is open
            // again.
            Danger.Disarm();
        }
        if (!_isOpen)
            return;
        panel.Note("cheat.account.twice", TwoPresses.MetaDangerConfirmTimeoutSeconds);
        if (Danger.Button(panel, "cheat.account.astra"))
            CheatResetAstra();
        panel.Note("cheat.account.reset.about");
        if (Danger.Button(panel, "cheat.account.reset"))
        {
            panel.Close();
            TriggerLocalOnlyAccountResetCheat().Watch("resetting the account");
        }
        panel.Note("cheat.account.swap.about");
        if (!Game.Application.IsDeveloper)
            panel.Locked("cheat.account.swap", "cheat.account.swap.locked");
        else if (Danger.Button(panel, "cheat.account.swap"))
        {
            panel.Close();
            CheatSimulateAccountTransitionRestart();
        }
    }

    static void CheatResetAstra()
    {
        AstraManager.Instance.ResetProgress();
        CheatManager.SetMetaCheatStatus(Game.Of<Texts>().Get("cheat.account.astra.done"));
    }

    async Task TriggerLocalOnlyAccountResetCheat()
    {
        if (_isResetting)
            return;
        // Set before the first await, so a second call returns above while the reset is still
        // running.
        _isResetting = true;
        using var wait = new SlowWait(0);
        // The panel is closed by now. When it is opened again, it says why the reset has failed.
        AuthManager.Instance.OnStatusChanged += CheatManager.SetMetaCheatStatus;
        try
        {
            await AuthManager.Instance.AccountResetAsync(resetCloudSave: true, requireDevConfirmation: false);
        }
        finally
        {
            // Runs after a failure too. Otherwise no further reset could start, and each try would
            // leave one more handler on the event.
            _isResetting = false;
            AuthManager.Instance.OnStatusChanged -= CheatManager.SetMetaCheatStatus;
        }
    }

    /// <summary>
    /// Restarts the game as if the player came from another device: his save is read from the server.
    /// </summary>
    static void CheatSimulateAccountTransitionRestart()
    {
        if (AuthRuntimeContext.Uid is not { Length: > 0 } uid)
        {
            CheatManager.SetMetaCheatStatus(Game.Of<Texts>().Get("cheat.account.nobody"));
            return;
        }
        // The account in use is also the target, so the swap leads back to the same account.
        OpenChange.Begin(AccountRestartFlow.SwapExistingAccount, uid, needsSaveOfTarget: true);
        OpenChange.Aim(uid);
        AuthManager.Instance.RestartToTitleAfterAccountChange(null);
    }
}
