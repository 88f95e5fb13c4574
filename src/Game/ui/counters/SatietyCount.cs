using System.Collections;
using Engine;

/// <summary>How much food there is, and when there will be more.</summary>
public sealed class SatietyCount : Component
{
    public required Text satietyText,
        satietyTimerText;

    UserCurrencyManager? _purse;

    /// <summary>Minutes and seconds; empty once nothing grows.</summary>
    public static string Written(float seconds, bool isFull) =>
        seconds > 0 ? $"{(int)seconds / 60:00}:{(int)seconds % 60:00}"
        : isFull ? ""
        : "00:00";

    protected override void Enabled()
    {
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        _purse = purse;
        purse.OnSatietyChanged += Show;
        Show(purse.Satiety);
        Run(Co_Count(purse));
    }

    protected override void Disabled()
    {
        if (_purse is { } purse)
            purse.OnSatietyChanged -= Show;
        _purse = null;
    }

    void Show(int satiety) => satietyText.Value = $"{satiety}/{_purse?.MaxSatiety}";

    IEnumerator Co_Count(UserCurrencyManager purse)
    {
        for (; ; )
        {
            string left = Written(purse.RemainingRegenTime, purse.Satiety >= purse.MaxSatiety);
            if (satietyTimerText.Value != left)
                satietyTimerText.Value = left;
            yield return Wait.RealSeconds(1);
        }
    }
}
