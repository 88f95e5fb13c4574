namespace OutGame.Boot;

/// <summary>Something to read before the game has begun.</summary>
/// <param name="Text">What stands there as long as nothing is known by that key.</param>
public readonly record struct BootText(string Text, string? Key = null)
{
    public override string ToString() =>
        string.IsNullOrWhiteSpace(Key)
            ? Text
            : UiLocalizationHelper.LocOrFallback(BootStatusPanel.BootStringTable, Key, Text);
}
