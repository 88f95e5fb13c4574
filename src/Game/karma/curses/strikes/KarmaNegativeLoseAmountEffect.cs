/// <summary>Takes so many coins, keys or pickaxes, or all when the hero has fewer.</summary>
public abstract class KarmaNegativeLoseAmountEffect : KarmaNegativeLossEffect
{
    public required int lossAmount;

    public override object[] GetDescriptionArguments() => [lossAmount];
}
