using Engine;

/// <summary>Hides what a blessing is until it lies on the board.</summary>
public sealed class KarmaNegativeHideBlessingEffect() : KarmaNegativeFlagEffect(KarmaNegativeFlag.HideUnplacedBlessings)
{
    public Picture? hiddenBlessingSprite;

    public Picture? HiddenBlessingSprite => hiddenBlessingSprite;
}
