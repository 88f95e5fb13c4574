using System.Numerics;
using Engine;

/// <summary>
/// A thorned mark with the sign of a curse, above the one whom it strikes. It comes once more at the end of the curse,
/// then rises and vanishes.
/// </summary>
public sealed class CurseSign : Component
{
    const string TemplateName = "curse-sign";
    const float PopSeconds = 0.15f,
        Pop = 1.4f,
        Seconds = 1.1f,
        FadeSeconds = 0.35f,
        HeadOffset = 1.45f;
    const float ShakeSeconds = 0.35f,
        ShakeWidth = 0.07f,
        ShakesPerSecond = 9,
        Sinking = 0.25f,
        Rising = 0.8f;

    public required Sprite mark,
        icon;

    Ref<SceneObject> _bearer;
    double _start;
    bool _isOver;

    /// <param name="isOver">Whether the sign shows the end of the curse.</param>
    public static void Show(Picture? sign, Character bearer, bool isOver = false) =>
        Show(sign, bearer.HealthSystem.DamageNumberAnchor, isOver);

    /// <inheritdoc cref="Show(Picture?, Character, bool)"/>
    public static void Show(Picture? sign, SceneObject over, bool isOver = false)
    {
        if (sign is null)
            return;
        Template template = Game.Of<Content>().Get<Template>(TemplateName);
        var shown = Pool.Get(template, over.Position).Need<CurseSign>();
        shown.icon.picture = sign;
        shown._bearer = over;
        shown._start = shown.Clock.Time;
        shown._isOver = isOver;
        shown.Follow(0);
    }

    protected override void LateUpdate()
    {
        if (Clock.IsOver(_start + Seconds))
            Pool.Return(Object);
        else
            Follow((float)(Clock.Time - _start));
    }

    void Follow(float seconds)
    {
        float left = Math.Clamp((Seconds - seconds) / FadeSeconds, 0, 1),
            part = seconds / Seconds;
        Object.LocalScale = new(PopMotion.Scale(seconds, PopSeconds, Pop));
        icon.tint = Color.White.WithAlpha(left);
        // The thorns go first.
        mark.tint = Color.White.WithAlpha(_isOver ? Math.Max(0, 1 - 2 * part) : left);
        if (_bearer.Now is not { } bearer)
            return;
        float shake = _isOver
            ? 0
            : ShakeWidth * Math.Max(0, 1 - seconds / ShakeSeconds) * MathF.Sin(seconds * ShakesPerSecond * MathF.Tau);
        Object.Position =
            bearer.Position
            + new Vector2(shake, HeadOffset + (_isOver ? Rising * Ease.OutQuad.At(part) : -Sinking * (1 - left)));
    }
}
