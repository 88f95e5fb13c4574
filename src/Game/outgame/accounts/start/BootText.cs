namespace OutGame.Boot;

/// <summary>Something to read before the game has begun.</summary>
/// <param name="Text">Shown without a key, or when the key has no text.</param>
public readonly record struct BootText(string Text, string? Key = null)
{
    public override string ToString() =>
        Key is null ? Text : UiLocalizationHelper.LocOrFallback(BootStatusPanel.BootStringTable, Key, Text);
}
