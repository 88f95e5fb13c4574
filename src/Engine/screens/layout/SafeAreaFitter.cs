namespace Engine;

/// <summary>Keeps its box clear of notches and round corners, on all sides or only above or below.</summary>
public sealed class SafeAreaFitter : Component
{
    /// <summary>When both are set, it is the top.</summary>
    public bool topOnly, bottomOnly;

    /// <summary>Room left free inside the safe area.</summary>
    public float extraTopPadding, extraBottomPadding;

    protected override void Enabled() => Fit();
    protected override void LateUpdate() => Fit();

    void Fit()
    {
        if (Object.Get<Box>() is not { } box) return;
        Edges safe = Game.Screens.SafeArea;
        float top = Inside(safe.Top + extraTopPadding), bottom = Inside(safe.Bottom + extraBottomPadding);
        box.fill = topOnly ? new(0, top, 0, 0) : bottomOnly ? new(0, 0, 0, bottom) : new(safe.Left, top, safe.Right, bottom);
    }

    static float Inside(float distance) => Math.Clamp(distance, 0, CanvasFit.Height);
}
