using Audio.SFX;
using Engine;

/// <summary>
/// A door of the camp: a button that opens a popup. Its line in `camp-panel.xml` says which one, which players have the
/// door, and what its dot stands for.
/// </summary>
public sealed class CampDoor : Component
{
    /// <summary>The popup behind the door.</summary>
    public Template? opens;

    /// <summary>Called for doors that do more than open a popup.</summary>
    public CampCall? calls;

    public CampUnlock when;

    /// <summary>
    /// The name under which <see cref="CampDots"/> knows whether something waits behind the door; null for none.
    /// </summary>
    public string? dot;

    /// <summary>
    /// False for the door of a <see cref="CampGuest"/>, such as a raid or an offer. It has no line in that file, and
    /// <see cref="CampGuests"/> opens it.
    /// </summary>
    public bool IsOfPanel => opens is not null || calls is not null;

    /// <summary>The word on the door; null for one that shows a number.</summary>
    public TextRecord? Word => Object.Find("label")?.Need<Text>().text;

    public void ShowDot()
    {
        bool beckons = Game.Own<RewardDoors>().Beckons(Word);
        Object.Get<NewDoor>()?.Beckon(beckons);
        bool waits = dot is not null && Game.Own<CampDots>().IsWaiting(dot);
        Object.Need<FixedCanvasButtonBehaviour>().SetPinVisible(beckons || waits);
    }

    protected override void Created()
    {
        if (IsOfPanel)
            Object.Need<FixedCanvasButtonBehaviour>().Button.Clicked += Open;
    }

    void Open()
    {
        // The door may be taken away in the very moment of the tap.
        if (!CampUnlocks.Has(when))
            return;
        Game.Own<RewardDoors>().Open(Word);
        ShowDot();
        calls?.On(Object.NeedInParents<CampPanelController>());
        if (opens is null)
            return;
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        PopupCanvasManager.Instance.GetPopup(opens).Open();
    }
}
