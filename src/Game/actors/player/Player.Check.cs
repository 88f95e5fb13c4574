using Engine;

/// <summary>What else the template of a hero must have. Without it the hero would silently do nothing.</summary>
public partial class Player
{
    public override void Check(Template template, ContentCheck check)
    {
        base.Check(template, check);
        Need<PlayerController>(template, check);
        Need<PlayerBlesses>(template, check);
        if (template.Get<Animator>() is not { } animator)
            return;
        if (template.Get<Figure>()?.picture?.Figure?.Build is null)
        {
            check.Mistake("a hero needs a Figure that moves");
            return;
        }
        if (normalAttack is null || (UsesActiveSkillChargeBar ? chargeAttack : holdAttack) is null)
            check.Mistake(
                $"this hero needs a normalAttack and a "
                    + $"{(UsesActiveSkillChargeBar ? nameof(chargeAttack) : nameof(holdAttack))}"
            );
        foreach (AttackData attack in ActionAttacks)
            if (attack.animName is not { } name || animator.machine.Find(name) is null)
                check.Mistake($"{attack}: the animator has no state \"{attack.animName}\"");
            else if (BlowsOf(template, attack) == 0)
                check.Mistake($"{attack}: the clip of its state \"{name}\" never says \"{BlowWord}\"");
    }

    /// <summary>How often the clip of that attack says that it strikes.</summary>
    protected static int BlowsOf(Template template, AttackData? attack)
    {
        if (
            attack?.animName is not { } name
            || template.Get<Animator>() is not { } animator
            || animator.machine.Find(name) is not { } state
            || template.Get<Figure>()?.picture?.Figure?.Build is not { } build
        )
            return 0;
        string clip = state.clip ?? state.name;
        if (!build.Clips.TryGetValue(animator.clips.GetValueOrDefault(clip, clip), out Clip? played))
            return 0;
        int blows = 0;
        foreach (ClipEvent moment in played.Events)
            if (moment.Raise == BlowWord)
                blows++;
        return blows;
    }

    /// <summary>All that it performs itself, also those that breakthroughs bring.</summary>
    protected virtual IEnumerable<AttackData> ActionAttacks =>
        new[] { normalAttack, holdAttack, chargeAttack }.Concat(extraChargeAttacks).OfType<AttackData>();
}
