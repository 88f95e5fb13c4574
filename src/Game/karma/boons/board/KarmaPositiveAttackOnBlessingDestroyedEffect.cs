/// <summary>Each blessing that the hero loses makes him stronger, for the rest of the run.</summary>
public sealed class KarmaPositiveAttackOnBlessingDestroyedEffect : KarmaPositiveEffect
{
    public required float attackPercentPerRemoval;

    public override void Begin(WorkingCard card)
    {
        card.Listen(
            () => KarmaRuntimeModifiers.OnBlessingRemoved += Count,
            () => KarmaRuntimeModifiers.OnBlessingRemoved -= Count
        );
        // The count lives in the run's save data and may already be above zero, so its bonus is
        // set at once instead of at the next loss.
        Strengthen();

        void Count(BlessInstance lost)
        {
            SaveLoadDataManager.Instance.Runtime.karmaBlessingDestroyedAttackStacks++;
            Strengthen();
        }

        void Strengthen()
        {
            int lost = SaveLoadDataManager.Instance.Runtime.karmaBlessingDestroyedAttackStacks;
            // Sets the total for all losses, not a step for the newest one: 3 lost at 0.05 give
            // 0.15, and none give 0.
            card.SetStat(StatType.Attack, ModifierType.Percent, lost * attackPercentPerRemoval);
            card.TuneRun(run => run.BlessingDestroyedAttackStacks = lost);
        }
    }

    public override object[] GetDescriptionArguments() => [Percent(attackPercentPerRemoval)];
}
