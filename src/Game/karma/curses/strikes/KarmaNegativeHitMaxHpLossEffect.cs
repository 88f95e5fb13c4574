using System.Numerics;

/// <summary>Each hit takes some life more, past the shield.</summary>
public sealed class KarmaNegativeHitMaxHpLossEffect : KarmaNegativeHitEffect
{
    /// <summary>The number flies beside that of the hit itself.</summary>
    static readonly Vector3 _beside = new(0.9f, 0.6f, 0);

    /// <summary>A fraction of the hero's highest health.</summary>
    public required float fraction;

    public override object[] GetDescriptionArguments() => [Percent(fraction)];

    protected override void Worsen(WorkingCard card, HealthSystem health)
    {
        int before = health.CurrentHp;
        health.LoseHealthFromKarmaDuringDamage(health.GetAmountFromMaxHpPercent(fraction));
        card.ShowOn(card.Hero);
        DamageNumberManager.Instance.ShowNumber(
            new(
                new Vector3(health.DamageNumberAnchor.Position, 0) + _beside,
                before - health.CurrentHp,
                DamageNumberStyle.Purple,
                DamageNumberSymbol.Minus
            )
        );
    }
}
