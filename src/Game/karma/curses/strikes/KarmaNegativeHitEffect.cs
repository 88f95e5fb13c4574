/// <summary>Makes each hit on the hero worse, also one that only his shield has taken.</summary>
public abstract class KarmaNegativeHitEffect : KarmaNegativeEffect
{
    public sealed override void Begin(WorkingCard card)
    {
        HealthSystem health = card.Hero.HealthSystem;
        card.Listen(() => health.OnDamaged += Hear, () => health.OnDamaged -= Hear);

        void Hear(DamageInfo hit)
        {
            // The hit may have taken his last health already, or may not take it at all.
            if (health.IsHittable && !hit.SparesLife)
                Worsen(card, health);
        }
    }

    /// <summary>Called from inside the hit, so damage that is done here belongs to it.</summary>
    protected abstract void Worsen(WorkingCard card, HealthSystem health);
}
