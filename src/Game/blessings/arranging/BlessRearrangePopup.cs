/// <summary>Where the blessings on the board change places.</summary>
public sealed class BlessRearrangePopup : PopupUI
{
    /// <summary>Everything stays where it was.</summary>
    public override void GoBack() => Close();
}
