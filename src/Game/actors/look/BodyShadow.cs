using System.Numerics;
using Engine;

/// <summary>The shadow of a body. Its figure draws it, and its clips size it until somebody does that here.</summary>
sealed class BodyShadow(Character body)
{
    Tween? _change;

    /// <summary>Makes the shadow that many times its usual size; null leaves it to the clips.</summary>
    public void Scale(Vector2? by)
    {
        if (body.Renderer is Figure figure)
            figure.ShadowSize = by;
    }

    /// <summary>It keeps its last size until it is restored.</summary>
    public void Scale(float from, float to, float seconds, Ease ease)
    {
        _change?.Kill();
        Scale(new Vector2(from));
        _change = body
            .Game.Tweens.Run(body, seconds, part => Scale(new Vector2(float.Lerp(from, to, part))))
            .With(ease);
    }

    /// <summary>Gives the shadow its usual size back at once, whatever was changing it.</summary>
    public void Restore()
    {
        _change?.Kill();
        Scale(null);
    }
}
