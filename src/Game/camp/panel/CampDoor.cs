using Audio.SFX;
using Engine;

/// <summary>
/// What its line in `camp-panel.xml` says of a door: what it opens, who has it, and what its dot waits for.
/// </summary>
public sealed class CampDoor : Component
{
    /// <summary>A popup.</summary>
    public Template? opens;

    /// <summary>For what is more than a popup.</summary>
    public CampCall? calls;

    public CampUnlock when;

    /// <summary>
    /// The word under which its subject tells <see cref="CampDots"/> whether something waits there.
    /// </summary>
    public string dot = "";

    /// <summary>Doors of guests say all of this themselves.</summary>
    public bool IsOfPanel => opens is not null || calls is not null;

    public void ShowDot()
    {
        if (dot.Length > 0)
            Object.Get<FixedCanvasButtonBehaviour>()?.SetPinVisible(Game.Own<CampDots>().IsWaiting(dot));
    }

    protected override void Created()
    {
        if (IsOfPanel && Object.Get<FixedCanvasButtonBehaviour>()?.Button is { } button)
            button.Clicked += Open;
    }

    void Open()
    {
        // A tap may come in the very moment in which the rule changes.
        if (!CampUnlocks.Has(when))
            return;
        if (Object.GetInParents<CampPanelController>() is { } panel)
            calls?.On(panel);
        if (opens is null)
            return;
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        PopupCanvasManager.Instance.GetPopup(opens).Open();
    }
}
