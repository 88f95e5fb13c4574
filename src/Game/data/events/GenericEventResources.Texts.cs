using Engine;

public sealed partial class GenericEventResources
{
    public string GetTitle(string? fallback) => Resolve(title, titleFallback.Length > 0 ? titleFallback : fallback);

    public string GetCurrencyName() =>
        UiLocalizationHelper.Read(currencyItem?.localizedName)
        ?? (string.IsNullOrWhiteSpace(currencyNameFallback) ? "이벤트 재화" : currencyNameFallback);

    public string GetDescription() => ResolveFormatted(description, descriptionFallback, GetCurrencyName());

    public string GetDropDescription() => ResolveFormatted(dropDescription, dropDescriptionFallback, GetCurrencyName());

    /// <param name="cap">How much can be won in a period.</param>
    /// <param name="period">The server's name of the period.</param>
    public string GetMinigameDescription(int cap, string period, int days)
    {
        string fallback = !string.IsNullOrWhiteSpace(minigameDescriptionFallback)
            ? minigameDescriptionFallback
            : period switch
            {
                "daily" => "일일 최대 {0}개 획득 가능",
                "weekly" => "주간 최대 {0}개 획득 가능",
                "monthly" => "월간 최대 {0}개 획득 가능",
                "custom_days" => "{1}일 동안 최대 {0}개 획득 가능",
                _ => "누적 최대 {0}개 획득 가능",
            };
        bool fits = string.IsNullOrWhiteSpace(minigameDescriptionPeriod) || minigameDescriptionPeriod == period;
        string text = ResolveFormatted(fits ? minigameDescription : null, fallback, Math.Max(0, cap), days);
        return UiLocalizationHelper.Read(minigameBonusDescription) is { } bonus ? $"{bonus}\n{text}" : text;
    }

    public static string Resolve(TextRecord? text, string? fallback) =>
        UiLocalizationHelper.Read(text) ?? fallback ?? "";

    /// <summary>
    /// Fills the text, or else the fallback. When neither has the right blanks, the fallback is shown as it is written:
    /// a mistake in an event's texts must not stop a screen.
    /// </summary>
    public static string ResolveFormatted(TextRecord? text, string? fallback, params ReadOnlySpan<object?> arguments) =>
        UiLocalizationHelper.Read(text) is { } translated && Texts.TryFill(translated, arguments) is { } filled
            ? filled
            : Texts.FillOrKeep(fallback ?? "", arguments);
}
