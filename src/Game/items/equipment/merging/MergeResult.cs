/*
 * Presents a merge result before the server has answered, and holds it open until then. Show
 * resets the confirmation, fills the panel and starts the animation; Confirm later unlocks
 * closing. Both buttons go through TryClose, which raises Closed, whereas Hide takes the panel
 * away without telling anyone. ShowState derives the close button and the waiting wheel from
 * _isConfirmed and _shownAt.
 */
using Audio.SFX;
using Engine;

/// <summary>
/// Shows the new piece of a merge, in the light of its rarity. It can be closed once the server has confirmed the
/// merge.
/// </summary>
public sealed class MergeResult : Component
{
    const float RiseSeconds = 0.35f,
        RiseFrom = 0.3f,
        StarSeconds = 0.2f,
        StarFrom = 2.2f,
        FirstStarSeconds = 0.35f,
        NextStarSeconds = 0.14f,
        WaitSeconds = 0.2f;

    public required EquipmentSlotUI piece;
    public required Text resultItemName;
    public required ShownRarity rarity;
    public required EquipmentStatLine[] lines;
    public required Button resultCloseButton,
        around;
    public required Box wheel;
    public required Image light;
    public required ToolSparks sparks;

    /// <summary>The colours of the light, by rarity.</summary>
    public required Color[] colors;

    bool _isConfirmed;
    double _shownAt;

    public event Action? Closed;

    public bool IsShown => Object.IsOn;

    /// <param name="before">The main piece of the merge.</param>
    public void Show(EquipmentInstance result, EquipmentInstance before)
    {
        // Reset for each result, or the confirmation of an earlier merge would let this one be
        // closed too soon.
        _isConfirmed = false;
        _shownAt = Clock.RealTime;
        Object.IsOn = true;
        // An older message would lie across the result.
        PopupCanvasManager.Instance.messages.systemMessageUIType2.HideImmediate();
        piece.SetupPreview(result, isMergeContext: true);
        resultItemName.WriteBy(() => EquipmentNames.Of(result.Data));
        rarity.Show(result);
        // Takes the colour from the rarity but keeps the light's present alpha.
        light.tint = colors[(int)result.CurrentRarity].WithAlpha(light.tint.A);
        EquipmentStatLine.ShowAll(lines, result, before);
        Rise();
        ShowState();
        sparks.Fly();
        Sfx.Play(SfxId.UI_EquipGacha_UpgradeSuccess1);
    }

    public void Confirm()
    {
        _isConfirmed = true;
        ShowState();
    }

    public void Hide() => Object.IsOn = false;

    /// <summary>False while the server hasn't confirmed the merge.</summary>
    public bool TryClose()
    {
        if (!IsShown || !_isConfirmed)
            return false;
        // Hidden before the event, so listeners already find IsShown false.
        Hide();
        Closed?.Invoke();
        return true;
    }

    protected override void Created()
    {
        resultCloseButton.Authored += () => TryClose();
        around.Authored += () => TryClose();
    }

    /// <summary>
    /// Runs each frame because the wheel depends on the time passed, not just on Confirm.
    /// </summary>
    protected override void Update() => ShowState();

    void ShowState()
    {
        resultCloseButton.Object.IsOn = _isConfirmed;
        // The wheel waits for WaitSeconds, so a confirmation within 0.2 seconds never makes it
        // flicker up.
        wheel.Object.IsOn = !_isConfirmed && Clock.IsRealOver(_shownAt + WaitSeconds);
    }

    void Rise()
    {
        SceneObject thing = piece.thing.Object;
        thing.LocalScale = new(RiseFrom);
        thing.ScaleTo(1, RiseSeconds).With(Ease.OutBack);
        // The first star starts as the piece finishes rising. Three stars start at 0.35, 0.49 and
        // 0.63 seconds.
        float after = FirstStarSeconds;
        foreach (SceneObject star in piece.tierObj)
        {
            // Done even for stars that are off, since a tween from the last result may still be
            // running on them.
            Game.Tweens.Kill(star);
            if (!star.IsOn)
                continue;
            // Zero size hides the star until its delay is over; then it appears at 2.2 times its
            // size and shrinks to 1.
            star.LocalScale = default;
            Game.Tweens.Run(star, StarSeconds, part => star.LocalScale = new(float.Lerp(StarFrom, 1, part)))
                .After(after);
            after += NextStarSeconds;
        }
    }
}
