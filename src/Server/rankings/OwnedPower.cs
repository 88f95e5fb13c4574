using Given = System.Collections.Generic.Dictionary<(StatType Stat, ModifierType Type), float>;

namespace Server;

/// <summary>
/// The most combat power that an account can have by what it owns: its best pieces on the strongest hero. Which of them
/// he wears is the device's to say, so this is never too little.
/// </summary>
sealed class OwnedPower
{
    const int StonesSet = 3;

    readonly Given _given = [];
    float _damage,
        _shield;

    public static int Of(Account account)
    {
        var own = new OwnedPower();
        RankingRules rules = account.Content.Get<RankingRules>(RankingRules.ResourceName);
        own.AddEquipment(account, Equipment.Of(account));
        own.AddStones(account, rules.strongestStone);
        own.AddUpgrades(account);
        StrongestHero hero = rules.strongestHero;
        return (int)
            Math.Clamp(
                MathF.Ceiling(
                    new CombatPower
                    {
                        Attack = own.With(StatType.Attack, hero.attack),
                        Hp = own.With(StatType.Hp, hero.hp),
                        MoreShield = own._shield,
                        CriticalChance = own.With(StatType.CriticalRate, hero.criticalRate) / 100,
                        CriticalDamage = own.With(StatType.CriticalDamage, hero.criticalDamage),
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
                0,
                1_000_000_000
            );
    }

    void AddEquipment(Account account, Equipment own)
    {
        List<PlainOption> shared =
        [
            .. account.Content.All<PlainOptions>().SelectMany(static options => options.subOptions),
        ];
        EquipmentGrowth growth = account.Content.Get<EquipmentGrowth>(EquipmentGrowth.ResourceName);
        float morePerLevel = account
            .Content.Get<EquipmentSlotUpgradeCostConfig>(EquipmentSlotUpgradeCostConfig.ResourceName)
            .morePerLevel;
        foreach (
            IGrouping<EquipmentType, EquipmentEntryFb> slot in own.items.GroupBy(static piece =>
                EquipmentKind.Of(piece.itemId).Slot
            )
        )
        {
            List<Given> pieces = [];
            float damage = 0,
                shield = 0;
            foreach (EquipmentEntryFb piece in slot)
            {
                EquipmentKind kind = EquipmentKind.Of(piece.itemId);
                if (
                    account
                        .Content.All<PlainLine>()
                        .FirstOrDefault(line => line.slot == kind.Slot && line.line == kind.Line)
                        is not { } line
                    || growth.IndexOf(kind.Rarity, kind.Tier) is not (>= 0 and var step)
                )
                    continue;
                Given given = [];
                float more = growth.steps[step].factor * (1 + morePerLevel * own.LevelOf(slot.Key));
                foreach (EquipmentStat stat in line.baseStats)
                    Add(
                        given,
                        stat.statType,
                        stat.modifierType,
                        EquipmentGrowth.ValueOf(
                            stat.value * more,
                            piece.currentRarity - (int)kind.Rarity,
                            piece.enhancementLevel
                        )
                    );
                List<PlainOption> options =
                [
                    .. shared
                        .Append(line.effect)
                        .OfType<PlainOption>()
                        .Where(option => piece.currentRarity >= (int)option.unlockRarity),
                ];
                foreach (PlainOption option in options.Where(static option => option.applyStatModifier))
                    Add(given, option.statType, option.modifierType, option.value);
                damage = Math.Max(damage, options.Sum(static option => option.combatPowerAllDamageEquivalent));
                shield = Math.Max(
                    shield,
                    options
                        .Where(static option =>
                            option.specialEffectType == EquipmentSpecialEffectType.MaxHpShieldPercent
                        )
                        .Sum(static option => option.value)
                );
                pieces.Add(given);
            }
            AddBest(pieces, 1);
            (_damage, _shield) = (_damage + damage, _shield + shield);
        }
        int lowest = Enum.GetValues<EquipmentType>().Min(own.LevelOf);
        foreach (
            EquipmentSlotSetBonusEffect effect in account
                .Content.All<EquipmentSlotSetBonusConfig>()
                .SelectMany(static bonuses => bonuses.rows)
                .Where(row => row.minLevelAllSlots <= lowest)
                .SelectMany(static row => row.effects)
        )
            Add(_given, effect.statType, effect.modifierType, effect.value);
    }

    void AddStones(Account account, float plain)
    {
        StoneSubOptionPool? pool = account.Content.Get<StoneSettings>(StoneSettings.ResourceName).SubOptionPool;
        AddBest(
            [
                .. account
                    .Get<Stones>()
                    .items.Select(stone =>
                    {
                        Given given = new()
                        {
                            [(StatType.Attack, ModifierType.Percent)] = plain,
                            [(StatType.Hp, ModifierType.Percent)] = plain,
                        };
                        List<StatType> raised = [];
                        foreach (
                            StoneSubOptionEntryFb option in stone.subOptions.Where(static option =>
                                !StoneSubOptionPool.IsRuntimeEffectOption(option.optionKey)
                            )
                        )
                        {
                            if (pool?.TryGetEntry(option.optionKey, out StoneSubOptionPool.Entry? entry) == true)
                                StoneSubOptionPool.CollectAppliedStatTypes(entry, raised);
                            else
                                raised = [(StatType)option.statType];
                            foreach (StatType stat in raised)
                                Add(given, stat, (ModifierType)option.modifierType, option.value);
                        }
                        return given;
                    }),
            ],
            StonesSet
        );
    }

    void AddUpgrades(Account account)
    {
        AstraUpgrades upgrades = account.Get<AstraUpgrades>();
        AstraProgressionConfig astra = account.Content.Get<AstraProgressionConfig>(AstraProgressionConfig.ResourcePath);
        Add(_given, StatType.Attack, ModifierType.Const, upgrades.attack * astra.attackBonusPerLevel);
        Add(
            _given,
            StatType.Hp,
            ModifierType.Const,
            upgrades.health * astra.hpBonusPerLevel + Astra.Given(account, AstraRewardType.MaxHpFlat)
        );
        Add(_given, StatType.CriticalRate, ModifierType.Const, Astra.Given(account, AstraRewardType.CritChanceFlat));
        foreach (
            (AstraRewardType gift, StatType stat) in (ReadOnlySpan<(AstraRewardType, StatType)>)
                [
                    (AstraRewardType.MoveSpeedPercent, StatType.MoveSpeed),
                    (AstraRewardType.CritDamagePercent, StatType.CriticalDamage),
                    (AstraRewardType.BossDamagePercent, StatType.BossDamage),
                    (AstraRewardType.SkillDamagePercent, StatType.SkillDamage),
                    (AstraRewardType.NormalAttackDamagePercent, StatType.NormalAttackDamage),
                ]
        )
            Add(_given, stat, ModifierType.Const, Astra.Given(account, gift) / 100);
        foreach (HeroStory story in account.Content.All<HeroStory>())
            if (story.statReward is { } reward && story.IsReached(account))
                Add(_given, reward.statType, reward.modifierType, reward.amount);
    }

    /// <summary>Of each stat the most that so many of them give together.</summary>
    void AddBest(List<Given> things, int count)
    {
        foreach (
            IGrouping<(StatType Stat, ModifierType Type), KeyValuePair<(StatType, ModifierType), float>> stat in things
                .SelectMany(static thing => thing)
                .GroupBy(static one => one.Key)
        )
            Add(
                _given,
                stat.Key.Stat,
                stat.Key.Type,
                stat.Select(static one => one.Value).OrderDescending().Take(count).Sum()
            );
    }

    float With(StatType stat, float start) =>
        (start + _given.GetValueOrDefault((stat, ModifierType.Const)))
        * (1 + _given.GetValueOrDefault((stat, ModifierType.Percent)));

    float Sum(StatType stat) =>
        _given.GetValueOrDefault((stat, ModifierType.Const)) + _given.GetValueOrDefault((stat, ModifierType.Percent));

    static void Add(Given given, StatType stat, ModifierType type, float value) =>
        given[(stat, type)] = given.GetValueOrDefault((stat, type)) + value;
}
