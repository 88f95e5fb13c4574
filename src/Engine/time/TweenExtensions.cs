using System.Numerics;

namespace Engine;

public static class TweenExtensions
{
    public static Tween MoveTo(this SceneObject thing, Vector2 localPosition, float seconds)
    {
        Vector2 from = default;
        return thing.Game.Tweens.Run(
            thing,
            seconds,
            part => thing.LocalPosition = Vector2.Lerp(from, localPosition, part),
            () => from = thing.LocalPosition
        );
    }

    public static Tween ScaleTo(this SceneObject thing, Vector2 scale, float seconds)
    {
        Vector2 from = default;
        return thing.Game.Tweens.Run(
            thing,
            seconds,
            part => thing.LocalScale = Vector2.Lerp(from, scale, part),
            () => from = thing.LocalScale
        );
    }

    public static Tween ScaleTo(this SceneObject thing, float scale, float seconds) =>
        thing.ScaleTo(new Vector2(scale), seconds);

    /// <summary>A hop in an arc of the given height.</summary>
    public static Tween JumpTo(this SceneObject thing, Vector2 localPosition, float height, float seconds)
    {
        Vector2 from = default;
        return thing
            .Game.Tweens.Run(
                thing,
                seconds,
                part =>
                    thing.LocalPosition =
                        Vector2.Lerp(from, localPosition, part) + new Vector2(0, 4 * height * part * (1 - part)),
                () => from = thing.LocalPosition
            )
            .With(Ease.Linear);
    }

    /// <summary>Turns its object to and fro, less and less. The tween belongs to the component.</summary>
    public static Tween Shake(this Component shaken, float degrees, float seconds, int swings = 3) =>
        shaken
            .Game.Tweens.Run(shaken, seconds, part =>
                shaken.Object.LocalAngle = degrees * (1 - part) * MathF.Sin(part * swings * MathF.Tau)
            )
            .With(Ease.Linear);

    /// <summary>Lets its object grow by that part and shrink again. The tween belongs to the component.</summary>
    /// <param name="usual">The scale at which it begins and ends.</param>
    public static Tween Swell(this Component swelling, float by, float seconds, float usual = 1) =>
        swelling
            .Game.Tweens.Run(swelling, seconds, part =>
                swelling.Object.LocalScale = new(usual * (1 + by * MathF.Sin(part * MathF.PI)))
            )
            .With(Ease.Linear);

    /// <summary>A number that the caller gets and sets, such as a volume or an alpha.</summary>
    public static Tween ValueTo(
        this Tweens tweens,
        object target,
        Func<float> get,
        Action<float> set,
        float to,
        float seconds
    )
    {
        float from = 0;
        return tweens.Run(target, seconds, part => set(float.Lerp(from, to, part)), () => from = get());
    }
}
