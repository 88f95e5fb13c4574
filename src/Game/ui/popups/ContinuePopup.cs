/// <summary>Asks whether an interrupted run goes on. There is no way past it.</summary>
public sealed class ContinuePopup : ConfirmPopupUI
{
    /// <param name="left">So many times it may.</param>
    public void Ask(int left, Action<bool> answered)
    {
        SetDescription("OxStringTable", "UI_ContinueCombat_Info", left);
        Open(() => answered(true), () => answered(false));
    }

    public override void GoBack() { }
}
