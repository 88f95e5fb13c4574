namespace Engine;

/// <summary>Keeps its box clear of notches and round corners.</summary>
public sealed class KeepsSafe : Component
{
    protected override void Enabled() => Fit();
    protected override void LateUpdate() => Fit();

    void Fit()
    {
        if (Object.Get<Box>() is { } box) box.fill = Game.Screens.SafeArea;
    }
}
