/*
 * Draws the state of a MergeRow and plays the stroke, but changes no equipment itself; taps on
 * pieces go out as events. Show fills the slots and sets _isReady, which lets Update pulse the
 * glow. Co_Strike moves and fades the slots with tweens keyed to each slot, the hammer and the
 * flash. Rest kills the slot and flash tweens by those keys and restores the slots, so it has to
 * run before the pieces can be seen again after a stroke.
 */
using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Shows the pieces over the anvil. Missing ones are ghosts. When all are there the anvil glows, and a stroke of the
/// hammer makes one piece of them.
/// </summary>
public sealed class MergeAnvil : Component
{
    const float SinkSeconds = 0.16f,
        LiftSeconds = 0.16f,
        StrikeSeconds = 0.14f,
        FlashSeconds = 0.25f;
    const float LiftedDegrees = -70,
        SunkAlpha = 0.45f;
    const float GlowLeast = 0.6f,
        GlowMost = 1,
        GlowSeconds = 1.4f;

    public required EquipmentSlotUI baseSlot,
        materialSlot1,
        materialSlot2,
        resultSlot;
    public required Box hammer;

    /// <summary>The place where the pieces meet the hammer.</summary>
    public required Box face;
    public required Image glow,
        flash;
    public required ToolSparks sparks;

    /// <summary>The signs of the slots by <see cref="EquipmentType"/>, where any piece of a slot will do.</summary>
    public required Picture[] categorySprites;

    bool _isReady;

    public event Action? BaseTapped;
    public event Action<int>? MaterialTapped;

    EquipmentSlotUI[] Materials => field ??= [materialSlot1, materialSlot2];
    EquipmentSlotUI[] Pieces => field ??= [baseSlot, .. Materials];

    public void Show(MergeRow row)
    {
        _isReady = row.IsComplete;
        glow.Object.IsOn = _isReady;
        if (row.Base is { } main)
            baseSlot.Setup(main, _ => BaseTapped?.Invoke());
        else
            baseSlot.SetEmpty();
        // With no base both material slots stay visible. With a base that needs 2 and has 1
        // placed, slot 0 shows the piece and slot 1 a ghost; if it needs 1, slot 1 is hidden.
        for (int i = 0; i < Materials.Length; i++)
        {
            // Copied for the lambda: it would otherwise share the loop variable, which has run
            // past the last slot by the time of a tap.
            int place = i;
            Materials[i].Object.IsOn = row.Base is null || i < row.Needed;
            if (i < row.Materials.Count)
                Materials[i].Setup(row.Materials[i], _ => MaterialTapped?.Invoke(place));
            else if (row.Base is { } wanting && i < row.Needed)
                ShowGhost(Materials[i], wanting);
            else
                Materials[i].SetEmpty();
        }
        if (row.TryPredict(out EquipmentInstance? result))
            resultSlot.SetupResult(result.Data.itemIcon, result.CurrentRarity, result.Data.tier, isMergeContext: true);
        else
            resultSlot.SetEmpty();
    }

    /// <summary>The pieces sink together and the hammer falls.</summary>
    public IEnumerator Co_Strike()
    {
        Vector2 meeting = face.AreaOnCanvas.Middle;
        foreach (EquipmentSlotUI slot in Pieces)
        {
            if (!slot.IsActive)
                continue;
            Box box = slot.Object.Need<Box>();
            Area from = box.AreaOnCanvas;
            // The screen may be shown larger than it was drawn.
            float scale = from.Size.X / (box.Size.X * slot.Object.LocalScale.X);
            Sink(slot, box, (meeting - from.Middle) / scale);
        }
        // Lifting takes as long as sinking, so the pieces are gone when the hammer starts to fall.
        Turn(LiftedDegrees, LiftSeconds, Ease.OutQuad);
        yield return Wait.RealSeconds(LiftSeconds);
        Turn(0, StrikeSeconds, Ease.InQuad);
        yield return Wait.RealSeconds(StrikeSeconds);
        sparks.Fly();
        Game.Tweens.Run(flash, FlashSeconds, part => flash.tint = flash.tint.WithAlpha(1 - part)).With(Ease.Linear);
    }

    /// <summary>Puts all parts back to where they were before the stroke.</summary>
    public void Rest()
    {
        foreach (EquipmentSlotUI slot in Pieces)
        {
            // Killed before the reset, or a running tween would write its own shift and alpha over
            // it.
            Game.Tweens.Kill(slot);
            slot.Object.Need<Box>().Shift = default;
            slot.canvasGroup.alpha = 1;
        }
        Game.Tweens.Kill(flash);
        flash.tint = flash.tint.WithAlpha(0);
        Turn(0, LiftSeconds, Ease.OutQuad);
    }

    protected override void Update()
    {
        if (!_isReady)
            return;
        // The sine is moved from -1..1 to 0..1. A quarter into the cycle, at 0.35 seconds, the
        // glow is at GlowMost; at 1.05 seconds it is at GlowLeast.
        float wave = 0.5f + 0.5f * MathF.Sin((float)(Clock.RealTime / GlowSeconds % 1) * MathF.Tau);
        glow.tint = glow.tint.WithAlpha(float.Lerp(GlowLeast, GlowMost, wave));
    }

    /// <summary>
    /// A stroke cut short by hiding the anvil would otherwise leave pieces shifted and faded.
    /// </summary>
    protected override void Disabled() => Rest();

    void ShowGhost(EquipmentSlotUI slot, EquipmentInstance main)
    {
        // The base lacks materials, so there are some to show.
        EquipmentMergeManager.Instance.TryGetMaterialGuideDisplay(
            main,
            out ItemRarity rarity,
            out int tier,
            out _,
            out bool isAnyOfSlot
        );
        slot.SetupMergeGuidePreview(
            isAnyOfSlot ? categorySprites[(int)main.Data.equipmentType] : main.Data.itemIcon,
            rarity,
            tier,
            isMergeContext: true
        );
    }

    void Sink(EquipmentSlotUI slot, Box box, Vector2 way) =>
        Game
            .Tweens.Run(slot, SinkSeconds, part =>
            {
                box.Shift = way * part;
                // Squaring keeps the piece clear at first: alpha is about 0.86 at half way and
                // SunkAlpha at the end, from where completion drops it to 0.
                slot.canvasGroup.alpha = 1 - part * part * (1 - SunkAlpha);
            })
            .With(Ease.InQuad)
            .OnCompleted(() => slot.canvasGroup.alpha = 0);

    void Turn(float degrees, float seconds, Ease ease)
    {
        // Starts from the present angle, so a turn that replaces an unfinished one doesn't jump.
        float from = hammer.Object.LocalAngle;
        Game.Tweens.Kill(hammer);
        Game.Tweens.Run(hammer, seconds, part => hammer.Object.LocalAngle = float.Lerp(from, degrees, part)).With(ease);
    }
}
