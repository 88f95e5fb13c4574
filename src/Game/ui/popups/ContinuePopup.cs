using Engine;

/// <summary>Asks whether an interrupted run goes on. There is no way past it.</summary>
public sealed class ContinuePopup : ConfirmPopupUI
{
    /// <param name="left">How many times it may.</param>
    /// <param name="isFromElsewhere">He has played it on another machine. There it may still be open.</param>
    public void Ask(int left, bool isFromElsewhere, Action<bool> answered)
    {
        descriptionText?.WriteBy(() =>
            Game.Of<Texts>().Format("UI_ContinueCombat_Info", left)
            + Line(left == 1, "continue.last")
            + Line(isFromElsewhere, "continue.elsewhere")
        );
        // Whoever is not sure is asked this one again.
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
