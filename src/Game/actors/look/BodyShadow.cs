using System.Numerics;
using Engine;

/// <summary>
/// The shadow of a body that has one of its own. Figures draw theirs themselves, and nothing happens here.
/// </summary>
sealed class BodyShadow(SceneObject? shadow)
{
    readonly Vector2 _usual = shadow?.LocalScale ?? default;

    public SceneObject? Seen => shadow;

    /// <summary>Times its usual size.</summary>
    public void Scale(Vector2 by) => shadow?.LocalScale = _usual * by;

    public void Scale(float from, float to, float seconds, Ease ease)
    {
        if (shadow is null)
            return;
        Restore();
        if (seconds > 0)
            shadow.Game.Tweens.Run(shadow, seconds, part => Scale(new Vector2(float.Lerp(from, to, part)))).With(ease);
        else
            Scale(new Vector2(to));
    }

    /// <summary>Whole again, whatever was changing it.</summary>
    public void Restore()
    {
        if (shadow is null)
            return;
        shadow.Game.Tweens.Kill(shadow);
        shadow.LocalScale = _usual;
    }
}
