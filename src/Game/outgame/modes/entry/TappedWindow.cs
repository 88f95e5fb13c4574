using System.Numerics;
using Engine;

/// <summary>
/// Shows the picture of the tapped window again in the entry popup, larger. It grows out of the place of the tapped
/// one.
/// </summary>
public sealed class TappedWindow : Component
{
    const float GrowSeconds = 0.25f,
        Widest = 940,
        Highest = 780,
        Overlap = 14;

    Box? _from;
    ModeScene? _view;

    /// <summary>Only the windows of challenges have stairs.</summary>
    public ModeStairs? Stairs => _view?.Object.Get<ModeStairs>();

    Box Box => Object.Need<Box>();

    /// <param name="view">The picture of the mode.</param>
    public void ComeFrom(SceneObject tapped, Template view)
    {
        _from = tapped.Get<Box>();
        _view?.Object.Destroy();
        _view = ModeScene.In(Object, view);
        Box scene = _view.Object.Need<Box>();
        float scale = Math.Min(Widest / scene.size.X, Highest / scene.size.Y);
        scene.at = new(new(0.5f, 1), Vector2.Zero);
        scene.pivot = new(0.5f, 1);
        _view.Object.LocalScale = new(scale);
        // The lower part of the frame, a window sill, is hidden behind the panel.
        float sill = _view.frame.Object.Need<Box>().fill.Bottom + Overlap;
        Box.size = (scene.size - new Vector2(0, sill)) * scale;
    }

    public void Grow()
    {
        if (_from is not { IsActive: true } from)
            return;
        Box.LayoutNow();
        Area there = from.AreaOnCanvas;
        Area here = Box.AreaOnCanvas;
        float scale = there.Size.X / here.Size.X,
            unit = here.Size.X / Box.Size.X;
        Vector2 way = (there.Middle - here.Middle) / unit;
        Game.Tweens.Run(Box, GrowSeconds, part =>
            {
                Box.Shift = way * (1 - part);
                Object.LocalScale = new(float.Lerp(scale, 1, part));
            })
            .With(Ease.OutCubic)
            .InRealTime();
    }
}
