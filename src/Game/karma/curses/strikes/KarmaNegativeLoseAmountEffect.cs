/// <summary>Takes a number of what the hero carries loose, or all that there is.</summary>
public abstract class KarmaNegativeLoseAmountEffect : KarmaNegativeLossEffect
{
    public required int lossAmount;

    public override object[] GetDescriptionArguments() => [lossAmount];
}
