using System.Collections;
using Engine;

/// <summary>How much food there is, and when there will be more.</summary>
public sealed class SatietyCount : Component
{
    public required Text satietyText,
        satietyTimerText;

    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    /// <summary>Minutes and seconds until there is more food; empty when there is as much as possible.</summary>
    public static string Written(float seconds, bool isFull) =>
        seconds > 0 ? $"{(int)seconds / 60:00}:{(int)seconds % 60:00}"
        : isFull ? ""
        : "00:00";

    protected override void Enabled()
    {
        Purse.OnSatietyChanged += Show;
        Show(Purse.Satiety);
        Run(Co_Count());
    }

    protected override void Disabled() => Purse.OnSatietyChanged -= Show;

    void Show(int satiety) => satietyText.Value = $"{satiety}/{Purse.Stamina.Most}";

    IEnumerator Co_Count()
    {
        while (true)
        {
            string left = Written(Purse.Stamina.Countdown.SecondsLeft, Purse.Satiety >= Purse.Stamina.Most);
            if (satietyTimerText.Value != left)
                satietyTimerText.Value = left;
            yield return Wait.RealSeconds(1);
        }
    }
}
