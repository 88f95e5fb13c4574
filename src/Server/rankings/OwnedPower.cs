/*
 * Computes a ceiling for an account's combat power, which LastingBoard uses to cap the score that
 * a device reports. Of collects bonuses from equipment, stones and upgrades into one table of sums
 * by stat and modifier type, then feeds them with the strongest hero's start values into
 * CombatPower. Where only some things can be worn, AddBest picks the best values for each stat
 * separately, so the result may combine pieces that could not give all of them at once. Shield and
 * damage equivalents are kept outside the table. Everything must be added before the total is
 * computed.
 */
using Given = System.Collections.Generic.Dictionary<(StatType Stat, ModifierType Type), float>;

namespace Server;

/// <summary>
/// An upper limit for the combat power of an account: its best equipment and stones on the strongest hero. The device
/// decides what is really worn, so the true value may be lower but never higher.
/// </summary>
sealed class OwnedPower
{
    /// <summary>Far more than anybody can have, but small enough to be used in sums.</summary>
    const int Highest = 1_000_000_000;

    /// <summary>
    /// Constant and percent bonuses for the same stat have separate keys, because With applies them
    /// differently.
    /// </summary>
    readonly Given _given = [];
    /// <summary>
    /// Sums over the slots of the best single piece's value in each.
    /// </summary>
    float _damage,
        _shield;

    /// <summary>
    /// Rounded up so that the limit is never below the computed total, and capped before the cast
    /// so that it fits an int. The critical rate is divided by 100 here, and the four kinds of
    /// damage that apply only to some hits or enemies count half.
    /// </summary>
    public static int Of(Account account)
    {
        var own = new OwnedPower();
        RankingRules rules = account.Content.Get<RankingRules>(RankingRules.ResourceName);
        own.AddEquipment(account, Equipment.Of(account));
        own.AddStones(account, rules.strongestStone);
        own.AddUpgrades(account);
        StrongestHero hero = rules.strongestHero;
        return (int)
            Math.Min(
                MathF.Ceiling(
                    new CombatPower
                    {
                        Attack = own.With(StatType.Attack, hero.attack),
                        Hp = own.With(StatType.Hp, hero.hp),
                        MoreShield = own._shield,
                        CriticalChance = own.With(StatType.CriticalRate, hero.criticalRate) / 100,
                        CriticalDamage = own.With(StatType.CriticalDamage, hero.criticalDamage),
                        // Move speed also makes attacks faster.
                        AttackSpeed = own.Sum(StatType.AttackSpeed) + own.Sum(StatType.MoveSpeed),
                        MoveSpeed = own.Sum(StatType.MoveSpeed),
                        ChargeSpeed = Math.Abs(own.Sum(StatType.ChargeTime)),
                        Damage =
                            own._damage
                            + own.Sum(StatType.AllDamage)
                            + (
                                own.Sum(StatType.BossDamage)
                                + own.Sum(StatType.NormalMonsterDamage)
                                + own.Sum(StatType.NormalAttackDamage)
                                + own.Sum(StatType.SkillDamage)
                            ) / 2,
                    }.Total
                ),
                Highest
            );
    }

    /// <summary>Adds the best values that the pieces for each slot have, since any of them may be worn.</summary>
    void AddEquipment(Account account, Equipment own)
    {
        // The growth table gives a factor for each rarity and tier; a piece whose combination has
        // no index there is skipped below.
        EquipmentGrowth growth = account.Content.Get<EquipmentGrowth>(EquipmentGrowth.ResourceName);
        float morePerLevel = account
            .Content.Get<EquipmentSlotUpgradeCostConfig>(EquipmentSlotUpgradeCostConfig.ResourceName)
            .morePerLevel;
        foreach (EquipmentType slot in Enum.GetValues<EquipmentType>())
        {
            List<Given> pieces = [];
            // Start again at 0 for each slot, so a slot without usable pieces adds nothing.
            float damage = 0,
                shield = 0;
            foreach (EquipmentEntryFb piece in own.items)
            {
                EquipmentKind kind = EquipmentKind.Of(piece.itemId);
                // Pieces that the content no longer has count for nothing.
                if (
                    kind.Slot != slot
                    || LineOf(account, kind) is not { } line
                    || growth.IndexOf(kind.Rarity, kind.Tier) is not (>= 0 and var step)
                )
                    continue;
                List<PlainOption> options = OptionsOf(account, line, piece);
                // The slot's level raises whatever piece is in it: at 0.02 more per level, level
                // 10 multiplies the step's factor by 1.2.
                float factor = growth.steps[step].factor * (1 + morePerLevel * own.slotLevels[slot]);
                pieces.Add(StatsOf(piece, line, options, factor));
                // Options are summed within a piece, but pieces compete: two with 5 and 8 give 8,
                // not 13. The best shield may come from a different piece than the best damage.
                damage = Math.Max(damage, options.Sum(static option => option.combatPowerAllDamageEquivalent));
                shield = Math.Max(shield, options.Sum(ShieldOf));
            }
            // One piece is worn in a slot, hence a count of 1.
            AddBest(pieces, 1);
            _damage += damage;
            _shield += shield;
        }
        // The set bonus depends on the weakest slot. Rows add up: if the lowest level is 10, rows
        // that need 5 and 10 both count.
        int lowest = Enum.GetValues<EquipmentType>().Min(slot => own.slotLevels[slot]);
        foreach (
            EquipmentSlotSetBonusEffect effect in account
                .Content.All<EquipmentSlotSetBonusConfig>()
                .SelectMany(static bonuses => bonuses.rows)
                .Where(row => row.minLevelAllSlots <= lowest)
                .SelectMany(static row => row.effects)
        )
            Add(_given, effect.statType, effect.modifierType, effect.value);
    }

    /// <summary>
    /// Null if the content has no such line, which makes AddEquipment skip the piece.
    /// </summary>
    static PlainLine? LineOf(Account account, EquipmentKind kind) =>
        account.Content.All<PlainLine>().FirstOrDefault(line => line.slot == kind.Slot && line.line == kind.Line);

    /// <summary>The options that the piece has unlocked at its rarity.</summary>
    static List<PlainOption> OptionsOf(Account account, PlainLine line, EquipmentEntryFb piece) =>
        [
            .. account
                .Content.All<PlainOptions>()
                .SelectMany(static options => options.subOptions)
                .Append(line.effect)
                .OfType<PlainOption>()
                .Where(option => piece.currentRarity >= (int)option.unlockRarity),
        ];

    /// <summary>
    /// The factor scales only the base stats; options count with their plain value. Rarity gained
    /// since the piece's original kind is passed on as steps: a current rarity of 4 on a kind of 2
    /// gives 2.
    /// </summary>
    static Given StatsOf(EquipmentEntryFb piece, PlainLine line, List<PlainOption> options, float factor)
    {
        Given given = [];
        int raised = piece.currentRarity - (int)EquipmentKind.Of(piece.itemId).Rarity;
        foreach (EquipmentStat stat in line.baseStats)
        {
            float value = EquipmentGrowth.ValueOf(stat.value * factor, raised, piece.enhancementLevel);
            Add(given, stat.statType, stat.modifierType, value);
        }
        // Options left out here can still count through their damage equivalent or ShieldOf.
        foreach (PlainOption option in options.Where(static option => option.applyStatModifier))
            Add(given, option.statType, option.modifierType, option.value);
        return given;
    }

    /// <summary>
    /// Zero for other options, so that the caller can simply sum over all of a piece's options.
    /// </summary>
    static float ShieldOf(PlainOption option) =>
        option.specialEffectType == EquipmentSpecialEffectType.MaxHpShieldPercent ? option.value : 0;

    /// <summary>
    /// All owned stones compete, and for each stat the best WornStones values are added.
    /// </summary>
    void AddStones(Account account, float plain)
    {
        StoneSubOptionPool? pool = account.Content.Get<StoneSettings>(StoneSettings.ResourceName).SubOptionPool;
        AddBest(
            [.. account.Get<Stones>().items.Select(stone => StatsOf(stone, plain, pool))],
            StoneSettings.WornStones
        );
    }

    /// <param name="plain">The bonus that every stone has besides its options.</param>
    static Given StatsOf(StoneEntryFb stone, float plain, StoneSubOptionPool? pool)
    {
        Given given = new()
        {
            [(StatType.Attack, ModifierType.Percent)] = plain,
            [(StatType.Hp, ModifierType.Percent)] = plain,
        };
        List<StatType> raised = [];
        foreach (StoneSubOptionEntryFb option in stone.subOptions)
        {
            // Options with an effect of their own are not stat bonuses and add nothing here.
            if (StoneSubOptionPool.EffectOf(option.optionKey) is not null)
                continue;
            // A pool entry can raise several stats, and each gets the option's full value. Without
            // a pool or a matching entry, the stat stored on the stone is used.
            if (pool?.TryGetEntry(option.optionKey, out StoneSubOptionPool.Entry? entry) == true)
                StoneSubOptionPool.CollectAppliedStatTypes(entry, raised);
            else
                raised = [(StatType)option.statType];
            foreach (StatType stat in raised)
                Add(given, stat, (ModifierType)option.modifierType, option.value);
        }
        return given;
    }

    /// <summary>
    /// These bonuses are not worn, so they are added in full without AddBest.
    /// </summary>
    void AddUpgrades(Account account)
    {
        AstraUpgrades upgrades = account.Get<AstraUpgrades>();
        AstraProgressionConfig astra = account.Content.Get<AstraProgressionConfig>(AstraProgressionConfig.ResourcePath);
        Add(_given, StatType.Attack, ModifierType.Const, upgrades.attack * astra.attackBonusPerLevel);
        Add(_given, StatType.Hp, ModifierType.Const, upgrades.health * astra.hpBonusPerLevel);
        // The pattern doesn't match null, so a gift without a stat is passed over.
        foreach (AstraRewardType gift in Enum.GetValues<AstraRewardType>())
            if (AstraStats.Of(gift, Astra.Given(account, gift)) is var (stat, type, amount))
                Add(_given, stat, type, amount);
        foreach (HeroStory story in account.Content.All<HeroStory>())
            if (story.statReward is { } reward && story.IsReached(account))
                Add(_given, reward.statType, reward.modifierType, reward.amount);
    }

    /// <summary>
    /// Adds the best values for each stat that this number of things can have together. Those of the charging time are
    /// below zero, since a shorter one is better.
    /// </summary>
    void AddBest(List<Given> things, int count)
    {
        // Values are grouped across all things, so each stat is chosen on its own. With a count of
        // 2, the values 3, 5 and 4 give 9; with a count of 1, -0.1 and -0.3 give -0.3. Fewer
        // values than the count are all added.
        IEnumerable<IGrouping<(StatType Stat, ModifierType Type), float>> stats = things
            .SelectMany(static thing => thing)
            .GroupBy(static one => one.Key, static one => one.Value);
        foreach (var stat in stats)
            Add(_given, stat.Key.Stat, stat.Key.Type, stat.OrderByDescending(MathF.Abs).Take(count).Sum());
    }

    /// <summary>
    /// Constants are added before the percentage, which is a fraction: a start of 100 with 50
    /// constant and 0.2 percent gives 180.
    /// </summary>
    float With(StatType stat, float start) =>
        (start + _given.GetValueOrDefault((stat, ModifierType.Const)))
        * (1 + _given.GetValueOrDefault((stat, ModifierType.Percent)));

    /// <summary>
    /// For stats without a start value, where a percentage would have nothing to multiply; both
    /// kinds are added as they are.
    /// </summary>
    float Sum(StatType stat) =>
        _given.GetValueOrDefault((stat, ModifierType.Const)) + _given.GetValueOrDefault((stat, ModifierType.Percent));

    /// <summary>
    /// A missing key counts as 0, so repeated bonuses add up. It takes the table as a parameter
    /// because single pieces and stones have their own.
    /// </summary>
    static void Add(Given given, StatType stat, ModifierType type, float value) =>
        given[(stat, type)] = given.GetValueOrDefault((stat, type)) + value;
}
