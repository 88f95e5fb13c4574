using Engine;
using OutGame.Backend;

/// <summary>Offers to continue an interrupted challenge, and says how far it had come.</summary>
public sealed class ChallengeContinue : Component
{
    public required Text about;
    public required Button goOn;

    /// <summary>The interrupted challenge of any chapter; null when there is none.</summary>
    public GameManager.ChallengeContinueInfo? Waiting =>
        GameManager.Instance.TryGetChallengeContinueInfo(out GameManager.ChallengeContinueInfo? info) ? info : null;

    /// <param name="chapterId">
    /// The chapter that the popup shows. A challenge of another one isn't offered there.
    /// </param>
    public void Show(string chapterId)
    {
        GameManager.ChallengeContinueInfo? waiting = Waiting;
        Object.IsOn = waiting?.chapterId == chapterId;
        if (waiting is not null)
            about.Show(
                "modes.interrupted",
                waiting.challengeLevel,
                waiting.currentFloor1Based,
                waiting.remainingContinueCount
            );
    }

    /// <summary>Closes all popups first, since they would lie over the way there.</summary>
    public void GoOn()
    {
        GameManager game = GameManager.Instance;
        if (game.CanStartSpecialModeFromLobby(GameModeType.Classic, out string failure))
        {
            UIManager.Instance.ForceCloseAll();
            if (game.ContinueChallengeFromEventModePopup())
                return;
        }
        SystemMessages.Refuse(failure.Length > 0 ? failure : Refusals.Failed);
    }
}
