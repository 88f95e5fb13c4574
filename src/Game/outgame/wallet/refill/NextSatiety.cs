using Engine;

/// <summary>When the next point has grown; without a word while nothing grows.</summary>
public sealed class NextSatiety : Component
{
    public required Text next;

    int _shown = -1;

    /// <summary>"3:12".</summary>
    public static string Written(int seconds) => seconds < 3600 ? $"{seconds / 60}:{seconds % 60:00}" : $"{seconds / 3600}:{seconds / 60 % 60:00}:{seconds % 60:00}";

    protected override void LateUpdate()
    {
        int seconds = (int)MathF.Ceiling(UserCurrencyManager.InstanceOrNone?.RemainingRegenTime ?? 0);
        if (seconds == _shown) return;
        _shown = seconds;
        if (seconds > 0) next.Show("refill.next", Written(seconds));
        else next.Value = "";
    }
}
