using Engine;

/// <summary>Writes the options of equipment as sentences.</summary>
public static class EquipmentSubOptionLocalizationUtil
{
    /// <summary>The effect that the piece has in a fight, or will have once it is rare enough.</summary>
    public static string GetEffectText(EquipmentInstance piece)
    {
        EquipmentSubOption effect = piece.Data.effect;
        string text = GetDisplayText(effect);
        return piece.IsSubOptionUnlocked(effect)
            ? text
            : $"<sprite=icons/lock> {EquipmentNames.OfRarity(effect.unlockRarity)}{Texts.Colon}{text}";
    }

    /// <summary>Empty where there is neither a text nor a fallback.</summary>
    public static string GetDisplayText(EquipmentSubOption subOption)
    {
        if (UiLocalizationHelper.Find(subOption.localizationKey) is not { } text)
            return string.IsNullOrWhiteSpace(subOption.fallbackText) ? "" : subOption.fallbackText;
        return subOption.localizationArgs.Length == 0 ? text : Texts.FillOrKeep(text, [.. subOption.localizationArgs]);
    }
}
