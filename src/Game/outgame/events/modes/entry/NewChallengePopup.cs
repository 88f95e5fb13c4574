/// <summary>Asks before a new challenge begins, because an interrupted one is lost then.</summary>
public sealed class NewChallengePopup : ConfirmPopupUI
{
    public void Ask(Action begin)
    {
        if (GameManager.Instance.TryGetChallengeContinueInfo(out GameManager.ChallengeContinueInfo? waiting))
            SetDescription(
                "OxStringTable",
                "modes.new_challenge",
                waiting.currentFloor1Based,
                waiting.remainingContinueCount
            );
        Open(begin, null);
    }
}
