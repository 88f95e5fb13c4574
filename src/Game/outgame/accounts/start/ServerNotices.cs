using Engine;
using OutGame.Auth;

namespace OutGame.Boot;

/// <summary>
/// Tells the player of maintenance, a new version, or an account that may not play. The notice waits until the game can
/// stop without taking anything from him: in the camp, between two floors, behind the result of a run.
/// </summary>
public sealed class ServerNotices : Singleton<ServerNotices>
{
    const string AccountBlocked = "account_status_resume_block";

    Action? _waiting;
    bool _isAsking;

    /// <summary>A notice is shown. The only way on is its button, which ends this game.</summary>
    public bool IsShown { get; private set; }

    static bool IsAccountBlocked => AccountStatusTexts.IsBlocked(AuthRuntimeContext.Instance.AccountStatus);

    static bool IsSafePoint
    {
        get
        {
            GameManager game = GameManager.Instance;
            if (TransitionCanvasManager.Instance.Results.IsShown)
                return false;
            // Some runs don't go on after a restart, and none does so again and again.
            if (game.Floors.IsUnderWay)
                return Continues.MayGoOn(SaveLoadDataManager.Instance.ActiveRun);
            return game.CurrentState == GameManager.GameState.Camp && !CampWaking.HoldsKarma && Lull.IsPlayerFree;
        }
    }

    /// <summary>Only the first notice counts, since the game ends with it.</summary>
    public void TellAtSafePoint(Action tell) => _waiting ??= tell;

    /// <summary>Called when the server refuses the account, which was allowed to play when it signed in.</summary>
    public void AccountRefused()
    {
        if (!_isAsking && !IsAccountBlocked)
            AskWhy().Watch("why the account is refused");
    }

    internal static void Show(string reason, string message, string button, Action onConfirm) =>
        PopupCanvasManager.Instance.connection.ShowStartupGateRestart(reason, message, button, onConfirm);

    async Task AskWhy()
    {
        _isAsking = true;
        await AuthManager.Instance.ReverifyAccountStatusOnResumeAsync();
        _isAsking = false;
    }

    protected override void Update()
    {
        if (IsShown)
            return;
        // The account's status is read each time, since a suspension may end while the notice waits.
        Action? tell = IsAccountBlocked ? TellAccount : _waiting;
        if (tell is null || !IsSafePoint)
            return;
        IsShown = true;
        GameManager.Instance.StopPlay(this);
        tell();
    }

    static void TellAccount()
    {
        string status = AuthRuntimeContext.Instance.AccountStatus;
        (string title, string body) = AccountStatusTexts.Of(AuthRuntimeContext.Instance);
        Show(
            "account_status",
            $"{title}{NetworkDisconnectOverlayUI.Break}{body}",
            Game.Of<Texts>().Get("UI_Confirm_Name"),
            () => Leave(status)
        );
    }

    /// <summary>
    /// After a deletion the player begins a new game. All others learn at the title when they may play again.
    /// </summary>
    static void Leave(string status)
    {
        if (status == AccountStatusValues.Deleted)
            BeginAnew().Watch("a new game");
        else
            ConnectionNotices.RestartToTitle(AccountBlocked);
    }

    static async Task BeginAnew()
    {
        if (await NewPlayer.Begin(AccountBlocked))
            return;
        Texts texts = Game.Of<Texts>();
        Show(
            AccountBlocked,
            $"{texts.Get("title.closed")}{NetworkDisconnectOverlayUI.Break}{texts.Get(NewPlayer.Failed)}",
            StartupGateTexts.RestartButton,
            () => ConnectionNotices.RestartToTitle(AccountBlocked)
        );
    }
}
