using System.Numerics;

/// <summary>
/// The numbers that fly up from a character: losses come with their hit, gains when health or shield has risen.
/// </summary>
public abstract partial class Character
{
    /// <summary>
    /// Where numbers begin, in cells from the usual place. The height is added to that of the number itself.
    /// </summary>
    public Vector3 damageNumberOffset;
    public Vector3 shieldNumberOffset = new(0, -0.25f, 0);

    /// <summary>
    /// How far beside the head a number can fly up, and how much lower it begins there, for each cell aside.
    /// </summary>
    const float AsideCells = 0.75f,
        LowerPart = 0.7f;

    /// <summary>
    /// What the next gain is counted from. An enemy sets it higher than its health to gain some without a number.
    /// </summary>
    protected int previousHealthValue,
        previousShieldValue;

    protected virtual void HandleDamageNumbers(DamageInfo info)
    {
        bool isHero = HealthSystem.Faction == Faction.Player;
        float aside = 0;
        // An attacker above or below stands where the number would fly up, so it flies beside the head. The numbers of
        // a hero and a foe who strike each other fly on opposite sides.
        if (info.IsBlow && MathF.Abs(info.IncomingDirection.Y) > MathF.Abs(info.IncomingDirection.X))
            aside = isHero ? -AsideCells : AsideCells;
        int lost = info.DamageAmount == DamageInfo.Deadly ? info.DamageToHealth : info.IntendedDamageToHealth;
        if (lost > 0 && isHero)
            ShowNumber(lost, DamageNumberStyle.PlayerDamage, DamageNumberSymbol.Minus, aside);
        else if (lost > 0)
            ShowNumber(
                lost,
                info.IsCritical ? DamageNumberStyle.Critical : DamageNumberStyle.Normal,
                DamageNumberSymbol.None,
                aside,
                Player.IsSmall(info)
            );
        if (info.DamageToShield >= 1)
            ShowNumber(info.DamageToShield, DamageNumberStyle.Shield, DamageNumberSymbol.None, aside);
    }

    void HandleHealthChangedForNumbers(int current, int previous, int max)
    {
        if (current > previousHealthValue)
            ShowNumber(current - previousHealthValue, DamageNumberStyle.Heal, DamageNumberSymbol.Plus);
        previousHealthValue = current;
    }

    void HandleShieldChangedForNumbers(int currentShield)
    {
        if (currentShield > previousShieldValue)
            ShowNumber(currentShield - previousShieldValue, DamageNumberStyle.Shield, DamageNumberSymbol.Plus);
        previousShieldValue = currentShield;
    }

    /// <param name="aside">In cells, beside the head. There it also begins lower.</param>
    void ShowNumber(
        int value,
        DamageNumberStyle style,
        DamageNumberSymbol symbol,
        float aside = 0,
        bool isSmall = false
    )
    {
        bool isShield = style == DamageNumberStyle.Shield;
        Vector3 offset = isShield ? shieldNumberOffset : damageNumberOffset;
        Vector3 place =
            new Vector3(HealthSystem.DamageNumberAnchor.Position, 0)
            + new Vector3(offset.X + aside, -LowerPart * MathF.Abs(aside), offset.Z);
        DamageNumberManager.Instance.ShowNumber(
            new(place, value, style, symbol, AppendShieldIcon: isShield, AdditionalYOffset: offset.Y, IsSmall: isSmall)
        );
    }
}
