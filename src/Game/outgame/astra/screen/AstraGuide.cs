using Engine;

/// <summary>A speech bubble that says what a gift does.</summary>
public sealed class AstraGuide : Component
{
    const float PresentSeconds = 0.3f;

    public required Text title,
        detail;

    Tween? _growing;
    Routine? _leaving;

    /// <param name="seconds">How long the bubble stays. Left out, it stays until <see cref="Hide"/>.</param>
    public void Show(AstraRewardEntry gift, float? seconds = null)
    {
        title.WriteBy(gift.GetDisplayNameOrFallback);
        detail.WriteBy(gift.GetDescriptionOrFallback);
        bool isNew = !Object.IsOn;
        Object.IsOn = true;
        _leaving?.Stop();
        if (isNew || _growing is { HasEnded: false })
            Grow(isNew ? 0 : Object.LocalScale.X, 1, Ease.OutBack);
        if (seconds is { } shown)
            _leaving = After(shown, Hide);
    }

    public void Hide() => Grow(Object.LocalScale.X, 0, Ease.InBack).OnCompleted(() => Object.IsOn = false);

    Tween Grow(float from, float to, Ease ease)
    {
        _growing?.Kill();
        Object.LocalScale = new(from);
        _growing = Object.ScaleTo(to, PresentSeconds).With(ease);
        return _growing;
    }
}
