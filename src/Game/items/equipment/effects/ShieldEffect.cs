/// <summary>Gives the hero a shield.</summary>
sealed class ShieldEffect(WornOptions worn) : WornEffect(worn)
{
    public override float ShieldPart { get; } = worn.Value;
}
