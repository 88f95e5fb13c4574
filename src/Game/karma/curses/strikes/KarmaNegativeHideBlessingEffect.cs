using Engine;

/// <summary>What a blessing is, nobody sees until it lies on the board.</summary>
public sealed class KarmaNegativeHideBlessingEffect() : KarmaNegativeFlagEffect(KarmaNegativeFlag.HideUnplacedBlessings)
{
    public Picture? hiddenBlessingSprite;

    public Picture? HiddenBlessingSprite => hiddenBlessingSprite;
}
