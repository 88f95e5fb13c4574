/// <summary>What the hero carries in the run, and what the karma shop added for it.</summary>
public sealed class RunInventory
{
    public int gold;
    public int keys;
    public int pickaxes;
    public List<ItemStackSave> items = [];
    public List<ItemStackSave> stones = [];

    // Gifts on top of what the run itself earned, so that they are not saved as earned.
    public int karmaShopGrantGold;
    public int karmaShopGrantKeys;
    public int karmaShopGrantPickaxes;

    public int karmaShopPermHp;
    public int karmaShopPermAttack;
    public int karmaShopPermDefence;
    public int karmaShopPermCritRate;
    public int karmaShopPermCritDamage;
    public int karmaShopPermMoveSpeed;
    public int karmaShopPermAttackSpeed;
    public int karmaShopPermCooldown;
    public int karmaShopPermRange;
    public int karmaShopPermChargeTime;
    public int karmaShopPermDamageReductionRate;
    public int karmaShopPermCurseCount;
    public int karmaShopPermShield;

    public int karmaShopSessionShieldAmount;
    public int karmaShopPendingResonanceStones;
    public int karmaShopPendingCurseRemovals;
    public int karmaShopSessionCursesRemovedCount;
}
