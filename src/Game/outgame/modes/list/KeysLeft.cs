using Engine;
using static EventModeData;

/// <summary>Writes how many of the day's keys are left for a mode, in a pale colour when they aren't enough.</summary>
static class KeysLeft
{
    static Color InkOfNone { get; } = Color.Parse("#c9c0e0");

    public static void Show(Text count, GameModeType mode, bool canEnter)
    {
        int aDay = UserCurrencyManager.Rules.dailyKeys.GetValueOrDefault(GetFirebaseKeyTypeForMode(mode));
        count.Value = $"{AnimatedCurrencyDisplay.FormatCompactNumber(KeysFor(mode))}/{aDay}";
        count.color = canEnter ? Ink.OnLight : InkOfNone;
    }
}
