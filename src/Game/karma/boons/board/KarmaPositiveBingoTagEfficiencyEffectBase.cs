/// <summary>Lines of one tag raise their blessings by one grade more.</summary>
public abstract class KarmaPositiveBingoTagEfficiencyEffectBase : KarmaPositiveEffect
{
    const int EfficiencyDelta = 1;

    public abstract BlessTag TargetTag { get; }

    public override void Apply(Player player) => Add(EfficiencyDelta);

    public override void CleanUp(Player player)
    {
        Add(-EfficiencyDelta);
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() => [EfficiencyDelta];

    void Add(int grades)
    {
        KarmaRuntimeModifiers.AddBingoTagEfficiencyBonus(TargetTag, grades);
        BingoManager.Instance.RefreshBingoGradesAndNotify();
    }
}
