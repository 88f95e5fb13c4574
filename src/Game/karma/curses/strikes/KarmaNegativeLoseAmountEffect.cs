/// <summary>Takes a fixed number of coins, keys or pickaxes, or all of them when the hero has fewer.</summary>
public abstract class KarmaNegativeLoseAmountEffect : KarmaNegativeLossEffect
{
    public required int lossAmount;

    protected sealed override bool CanBePaid => Owned >= lossAmount;

    protected abstract int Owned { get; }

    public override object[] GetDescriptionArguments() => [lossAmount];
}
