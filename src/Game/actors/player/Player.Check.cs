using Engine;

/// <summary>
/// What the template of a hero must have beside that of any character. Without it the hero would silently do nothing.
/// </summary>
public partial class Player
{
    /// <summary>All attacks that the hero performs itself, also those that breakthroughs bring.</summary>
    protected virtual IEnumerable<AttackData> ActionAttacks =>
        new[] { normalAttack, holdAttack, chargeAttack }.Concat(extraChargeAttacks).OfType<AttackData>();

    public override void Check(Template template, ContentCheck check)
    {
        base.Check(template, check);
        Need<PlayerController>(template, check);
        Need<PlayerBlesses>(template, check);
        if (template.Get<Animator>() is not { } animator)
            return;
        if (template.Get<Figure>()?.picture?.Figure?.Build is not { } build)
        {
            check.Mistake("a hero needs a Figure that moves");
            return;
        }
        if (normalAttack is null)
            check.Mistake($"this hero needs a {nameof(normalAttack)}");
        if (UsesActiveSkillChargeBar && chargeAttack is null)
            check.Mistake($"this hero needs a {nameof(chargeAttack)}");
        if (!UsesActiveSkillChargeBar && holdAttack is null)
            check.Mistake($"this hero needs a {nameof(holdAttack)}");
        foreach (AttackData attack in ActionAttacks)
            if (attack.animName is not { } name || animator.machine.Find(name) is not { } state)
                check.Mistake($"{attack}: the animator has no state \"{attack.animName}\"");
            else if (BlowsIn(animator, build, state) < BlowsOf(attack))
                check.Mistake(
                    $"{attack}: the clip of its state \"{name}\" must say \"{BlowWord}\" {BlowsOf(attack)} times"
                );
    }

    /// <summary>How often it strikes each time, at least.</summary>
    protected virtual int BlowsOf(AttackData attack) => 1;

    static int BlowsIn(Animator animator, FigureBuild build, AnimatorState state)
    {
        string clip = state.clip ?? state.name;
        int blows = 0;
        if (build.Clips.TryGetValue(animator.clips.GetValueOrDefault(clip, clip), out Clip? played))
            foreach (ClipEvent moment in played.Events)
                if (moment.Raise == BlowWord)
                    blows++;
        return blows;
    }
}
