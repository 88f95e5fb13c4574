using Engine;

/// <summary>
/// A friend who stands on a step beside the hero. The step is locked until the lamp whose number it shows is lit.
/// </summary>
public sealed class SupportSeat : Component
{
    public required Button button;
    public required WorldMapCharacterImageSet figure;
    public required Box lockRoot,
        free,
        cursor;
    public required Text number;

    /// <param name="opensAt">The number of that lamp; null once the step is open.</param>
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
