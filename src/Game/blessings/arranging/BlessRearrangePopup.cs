using Engine;

/// <summary>Where the blessings on the board change places.</summary>
public sealed class BlessRearrangePopup : PopupUI
{
    /// <summary>What they do, for whoever plays with them.</summary>
    public required Box keys;

    /// <summary>Everything stays where it was.</summary>
    public override void GoBack() => Close();

    protected override void Update() => keys.Object.IsOn = Game.Own<LastHand>().Now == Hand.Keys;
}
