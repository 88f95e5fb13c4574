using Engine;

/// <summary>
/// A friend beside the hero, on a step of his own. Until the lamp of its number burns, the step is locked.
/// </summary>
public sealed class SupportSeat : Component
{
    public required Button button;
    public required WorldMapCharacterImageSet figure;
    public required Box lockRoot,
        free,
        cursor;
    public required Text number;

    /// <param name="opensAt">Null once it is open.</param>
    public void Show(PlayerType? friend, int? opensAt, bool isChosen)
    {
        lockRoot.Object.IsOn = opensAt is not null;
        free.Object.IsOn = opensAt is null && friend is null;
        cursor.Object.IsOn = isChosen;
        if (opensAt is { } lamp)
            number.Value = $"{lamp}";
        if (opensAt is null && friend is { } hero)
            figure.Apply(hero, 0);
        else
            figure.Clear();
    }
}
