using Engine;

/// <summary>Asks whether an interrupted run is to go on. It can't be closed without an answer.</summary>
public sealed class ContinuePopup : ConfirmPopupUI
{
    /// <param name="left">How often the run may still go on.</param>
    /// <param name="isFromElsewhere">Whether the run comes from another machine, where it may still be open.</param>
    public void Ask(int left, bool isFromElsewhere, Action<bool> answered)
    {
        SetDescription(() =>
            Game.Of<Texts>().Format("UI_ContinueCombat_Info", left)
            + Line(left == 1, "continue.last")
            + Line(isFromElsewhere, "continue.elsewhere")
        );
        // A player who then decides not to give up gets this question again.
        Open(
            () => answered(true),
            () =>
                Popups
                    .Get<GiveUpPopup>()
                    .Open("", "UI_ReturnCamp_Name", "", "continue.give_up_sure", () => answered(false), null)
        );
    }

    public override void GoBack() { }

    static string Line(bool isTrue, string text) => isTrue ? "\n" + Game.Of<Texts>().Get(text) : "";
}
