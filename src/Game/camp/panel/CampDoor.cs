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

    /// <summary>Its name; null for a counter.</summary>
    public TextRecord? Word => Object.Find("label")?.Get<Text>()?.text;

    public void ShowDot()
    {
        bool beckons = Game.Own<RewardDoors>().Beckons(Word);
        Object.Get<NewDoor>()?.Beckon(beckons);
        Object.Get<FixedCanvasButtonBehaviour>()?.SetPinVisible(beckons || Game.Own<CampDots>().IsWaiting(dot));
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
        Game.Own<RewardDoors>().Open(Word);
        ShowDot();
        if (Object.GetInParents<CampPanelController>() is { } panel)
            calls?.On(panel);
        if (opens is null)
            return;
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        PopupCanvasManager.Instance.GetPopup(opens).Open();
    }
}
