using Engine;

/// <summary>What the template of every hero must have. Without it the hero would silently do nothing.</summary>
public partial class Player : IChecksTemplate
{
    public virtual void Check(Template template, ContentCheck check)
    {
        if (!template.Has("Sprite")) check.Mistake("a hero needs a child \"Sprite\", which is what is seen of it");
        if (template.Get<AttackSystem>() is null || template.Get<Animator>() is not { } animator || template.Get<Figure>()?.picture?.Figure?.Build is not { } build)
        {
            check.Mistake("a hero needs an AttackSystem, an Animator and a Figure");
            return;
        }
        if (normalAttack is null || chargeAttack is null) check.Mistake("a hero needs a normalAttack and a chargeAttack");
        foreach (AttackData attack in ActionAttacks)
        {
            if (attack.animName is not { } name || animator.machine.Find(name) is not { } state)
                check.Mistake($"{attack}: the animator has no state \"{attack.animName}\"");
            else if (!build.Clips.TryGetValue(animator.clips.GetValueOrDefault(state.clip ?? state.name, state.clip ?? state.name), out Clip? clip) || !HasBlow(clip))
                check.Mistake($"{attack}: the clip of its state \"{name}\" never says \"{BlowWord}\"");
        }
    }

    /// <summary>All that it performs itself, also those that breakthroughs bring.</summary>
    protected virtual IEnumerable<AttackData> ActionAttacks =>
        new[] { normalAttack, holdAttack, chargeAttack }.Concat(extraChargeAttacks).OfType<AttackData>();
}
