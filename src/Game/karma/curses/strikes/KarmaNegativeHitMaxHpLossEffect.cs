using System.Numerics;

/// <summary>Each hit takes some life more, past the shield.</summary>
public sealed class KarmaNegativeHitMaxHpLossEffect : KarmaNegativeHitEffect
{
    /// <summary>A fraction of the hero's highest health.</summary>
    public required float fraction;

    public override object[] GetDescriptionArguments() => [Percent(fraction)];

    protected override void Worsen(Player hero, HealthSystem health)
    {
        int before = health.CurrentHp;
        health.LoseHealthFromKarmaDuringDamage(health.GetAmountFromMaxHpPercent(fraction));
        ShowOn(hero);
        // Beside the number of the hit itself.
        var beside = new Vector3(0.9f, 0.6f, 0);
        DamageNumberManager.Instance.ShowNumber(
            new(
                new Vector3(health.DamageNumberAnchor.Position, 0) + beside,
                before - health.CurrentHp,
                DamageNumberStyle.Purple,
                DamageNumberSymbol.Minus
            )
        );
    }
}
