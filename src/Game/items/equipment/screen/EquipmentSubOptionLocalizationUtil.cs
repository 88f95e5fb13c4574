using Engine;

/// <summary>What a piece of equipment gives besides, in a sentence.</summary>
public static class EquipmentSubOptionLocalizationUtil
{
    /// <summary>What this piece does in a fight, or will do once it is rare enough.</summary>
    public static string GetEffectText(EquipmentInstance piece)
    {
        if (piece.Data.effect is not { } effect)
            return "";
        string text = GetDisplayText(effect);
        return piece.IsSubOptionUnlocked(effect)
            ? text
            : $"<sprite=icons/lock> {EquipmentNames.OfRarity(effect.unlockRarity)}: {text}";
    }

    /// <summary>Empty where there is neither a text nor a fallback.</summary>
    public static string GetDisplayText(EquipmentSubOption subOption)
    {
        if (
            string.IsNullOrWhiteSpace(subOption.localizationKey)
            || Game.Find<Texts>()?.Find(subOption.localizationKey) is not { Length: > 0 } text
        )
            return string.IsNullOrWhiteSpace(subOption.fallbackText) ? "" : subOption.fallbackText;
        if (subOption.localizationArgs.Length == 0)
            return text;
        // One with more blanks than values is better than none.
        try
        {
            return Texts.Fill(text, [.. subOption.localizationArgs]);
        }
        catch (FormatException)
        {
            return text;
        }
    }
}
