using System.Numerics;
using Engine;

/// <summary>
/// The picture of a piece that flies between bag and hero. The flight ends when the window changes its shape.
/// </summary>
public sealed class FlyingPiece : Component
{
    const float Height = 90;

    public required Image picture;

    /// <param name="from">The area on the canvas where the flight begins.</param>
    public void Fly(Picture icon, Area from, Area to, float seconds)
    {
        Box box = Object.Need<Box>();
        Game.Tweens.Kill(this);
        picture.picture = icon;
        // The offset of the last flight must not count in the layout below.
        box.Shift = default;
        Object.LocalScale = new(1);
        Object.IsOn = true;
        box.LayoutNow();
        Area rest = box.AreaOnCanvas;
        // The screen may be shown larger than it was drawn.
        float scale = rest.Size.X / box.Size.X;
        Area window = Game.Screens.Window;
        Move(0);
        Game.Tweens.Run(this, seconds, Move).With(Ease.InOutQuad).OnCompleted(() => Object.IsOn = false);

        void Move(float part)
        {
            if (Game.Screens.Window != window)
            {
                Object.IsOn = false;
                return;
            }
            box.Shift =
                (Vector2.Lerp(from.Middle, to.Middle, part) - rest.Middle) / scale
                + new Vector2(0, 4 * Height * part * (1 - part));
            Object.LocalScale = new(float.Lerp(from.Size.X, to.Size.X, part) / rest.Size.X);
        }
    }

    protected override void Disabled() => Game.Tweens.Kill(this);
}
