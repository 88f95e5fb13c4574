/// <summary>Asks before a new challenge begins, because that ends an interrupted one for good.</summary>
public sealed class NewChallengePopup : ConfirmPopupUI
{
    public void Ask(GameManager.ChallengeContinueInfo waiting, Action begin)
    {
        SetDescription(
            "OxStringTable",
            "modes.new_challenge",
            waiting.currentFloor1Based,
            waiting.remainingContinueCount
        );
        Open(begin, onCancel: null);
    }
}
