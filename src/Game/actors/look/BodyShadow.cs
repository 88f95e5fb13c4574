using System.Numerics;
using Engine;

/// <summary>
/// The shadow of a body, if that is an object of its own. Figures draw their shadow themselves, and then nothing
/// happens here.
/// </summary>
sealed class BodyShadow(SceneObject? shadow)
{
    readonly Vector2 _usual = shadow?.LocalScale ?? default;

    public SceneObject? Seen => shadow;

    /// <summary>Makes the shadow that many times its usual size.</summary>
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

    /// <summary>Gives the shadow its usual size back at once, whatever was changing it.</summary>
    public void Restore()
    {
        if (shadow is null)
            return;
        shadow.Game.Tweens.Kill(shadow);
        shadow.LocalScale = _usual;
    }
}
