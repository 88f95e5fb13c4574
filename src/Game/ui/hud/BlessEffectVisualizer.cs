/*
 * Each activation event restarts one routine, so a newer blessing replaces the icon still on show.
 * The routine gives three images the same picture, shifts the base box to the matching cell, and
 * pops up the first image while the other two grow and fade as echoes. After the wait it switches
 * the box off.
 */
using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// Shows for a moment the icon of the blessing that has just taken effect, over its cell of the small board. That of a
/// worn piece appears beside the board.
/// </summary>
public sealed class BlessEffectVisualizer : Component
{
    const float PopSeconds = 0.2f,
        PopFrom = 0.6f,
        EchoSeconds = 0.45f,
        SlowEchoSeconds = 0.675f,
        EchoSize = 1.7f,
        EchoAlpha = 0.6f,
        SizeOnBoard = 0.7f;
    const float TickVolume = 0.5f,
        TickSeconds = 0.25f;

    public required Box baseObject;
    public required Image imageBase,
        imageSub1,
        imageSub2;
    public float displayDuration = 2;

    Routine? _flash;
    double _nextTick;

    protected override void Created() => baseObject.Object.IsOn = false;

    protected override void Enabled() => EventManager.Instance.OnBlessingEffectActivated += Flash;

    protected override void Disabled() => EventManager.Instance.OnBlessingEffectActivated -= Flash;

    void Flash(Picture icon)
    {
        // Left running, the earlier routine would end first and hide the new icon too soon.
        _flash?.Stop();
        _flash = Run(Co_Flash(icon));
        // Some blessings act many times a second.
        if (!Clock.IsRealOver(_nextTick))
            return;
        // In real time, so at most one tick sounds per 0.25 s, though the icon restarts at every
        // event.
        _nextTick = Clock.RealTime + TickSeconds;
        Sfx.Play(SfxId.UI_BingoSlotHover, TickVolume);
    }

    IEnumerator Co_Flash(Picture icon)
    {
        imageBase.picture = imageSub1.picture = imageSub2.picture = icon;
        baseObject.Object.IsOn = true;
        PutOverCellOf(icon);
        // The icon of the blessing before may still be moving.
        Game.Tweens.Kill(imageBase.Object);
        imageBase.Object.LocalScale = new(PopFrom);
        imageBase.Object.ScaleTo(1, PopSeconds).With(Ease.OutBack);
        Echo(imageSub1, EchoSeconds);
        Echo(imageSub2, SlowEchoSeconds);
        try
        {
            yield return Wait.Seconds(displayDuration);
        }
        finally
        {
            baseObject.Object.IsOn = false;
        }
    }

    void PutOverCellOf(Picture icon)
    {
        // The cell is found by picture alone: if two blessings share an icon, the first slot wins.
        // No HUD or no match leaves the box unshifted at full size.
        Box? cell = FixedCanvasManager.InstanceOrNone is { } hud
            ? BingoBoardView
                .Choose(hud.MobileBingoBoardView_3X3_P1, hud.MobileBingoBoardView_4X4_P1)
                .slots.FirstOrDefault(slot => slot.GetCurrentBless()?.BaseData.itemIcon == icon)
                ?.Object.Need<Box>()
            : null;
        Box usual = Object.Need<Box>();
        Area place = usual.AreaOnCanvas;
        baseObject.Object.LocalScale = new(cell is null ? 1 : SizeOnBoard);
        // Turns a canvas distance into the box's own units: 100 wide but 50 on the canvas gives a
        // factor of 2, so 30 becomes 60.
        baseObject.Shift =
            cell is null || place.Size.X <= 0
                ? default
                : (cell.AreaOnCanvas.Middle - place.Middle) * (usual.Size.X / place.Size.X);
    }

    void Echo(Image image, float seconds)
    {
        Game.Tweens.Kill(image);
        // At part 0.5 the scale is 1.35 and the alpha 0.3.
        Game.Tweens.Run(image, seconds, part =>
        {
            image.Object.LocalScale = new(float.Lerp(1, EchoSize, part));
            image.tint = image.tint.WithAlpha(EchoAlpha * (1 - part));
        });
    }
}
