using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// A cracked wall. Only blows that can break walls damage it: the first one is free, and the second costs a pickaxe.
/// After a few seconds without a blow it is whole again.
/// </summary>
public class Wall : GridFeature, IStopsProjectiles
{
    const string SourceType = "wall",
        DropRoll = "wall_drop_chance";
    const int Blows = 2;

    /// <summary>Shows how many more blows the wall takes, while it is damaged.</summary>
    public WallHP? hpUI;
    public LootTableID dropTableID;

    /// <summary>From 0 to 1: how often there is something behind it.</summary>
    public float dropChance;

    /// <summary>Stays on the ground where the wall stood.</summary>
    public Template? rubble;

    /// <summary>Seconds from the last blow that counted until the wall is whole again.</summary>
    public float regenerationTime = 5;

    Routine? _regeneration;

    public override BreakType FeatureBreakType => BreakType.AttackBreakable;
    public override bool BreaksByDash => false;
    protected override string? ConsumedSourceType => SourceType;

    /// <summary>The last blow costs a pickaxe, and in a fight it may have been meant for a foe.</summary>
    internal override bool IsSpared => CurrentDurability == 1 && Game.Own<HeroBlows>().IsStillFighting;

    /// <summary>Whether the player has what the last blow costs.</summary>
    internal static bool IsPaidFor => ItemManager.Instance.Pickaxes >= ItemManager.Instance.CostOfPickaxes(1);

    public override bool Initialize(Grid? newGrid)
    {
        maxDurability = Blows;
        SetDurability(Blows);
        bool isPlaced = base.Initialize(newGrid);
        hpUI?.Initialize(this);
        return isPlaced;
    }

    public override DamageTaken TakeDamage(DamageInfo info)
    {
        if (!IsHittable)
            return default;
        if (ShouldPlayWallHitSound(info))
            Sfx.PlayAt(SfxId.World_Wall_Hit, Object.Position);
        if (IsWallBreakBlockedInCurrentRoom())
            return default;
        if (!IsDestroyWallEffective(info))
        {
            if (info.IsPlayerNormalAttack && ItemManager.Instance.Pickaxes < 1)
                TellOfMissingPickaxe();
            return default;
        }
        _regeneration?.Stop();
        SetDurability(currentDurability - 1);
        if (currentDurability < 1)
            return Fall();
        _regeneration = Run(Co_Regenerate());
        if (info.Attacker?.Get<Player>() is { } hero)
            TellOfNextBlow(hero);
        return new(1);
    }

    /// <summary>Unlike a pot, a wall does all of this even when its room is torn down.</summary>
    public override void BreakObstacle()
    {
        if (isBeingDestroyed)
            return;
        Sfx.PlayAt(SfxId.World_Wall_Break, Object.Position);
        ObjectPoolManager.Instance.Get<Effect>(
            (int)EnviormentEffectType.BreakWall,
            Object.Position,
            category: EffectCategory.Environment
        );
        LeaveTrace();
        TellLessons();
        GetDropItem();
        EventManager.Instance.BroadcastWallBroken();
        base.BreakObstacle();
    }

    /// <summary>Whether the hero has broken a wall on that cell.</summary>
    internal static bool WasBroken(RoomController room, Vector2Int cell) =>
        room.IsObjectConsumed(RoomRngKeyUtility.BuildGridObjectKey(room.roomData, SourceType, cell));

    /// <summary>
    /// True in rooms where people live, and in those of bosses, who must not be attacked through a hole.
    /// </summary>
    public static bool IsWallBreakBlockedInCurrentRoom() =>
        GameManager.Instance.CurrentRoom?.Type
            is RoomType.Lobby
                or RoomType.KarmaShop
                or RoomType.Boss
                or RoomType.BossExtra
                or RoomType.HiddenMine;

    /// <summary>Leaving the room has ended the routine that repairs the wall, so it begins again.</summary>
    protected override void Enabled()
    {
        if (currentDurability < maxDurability)
            _regeneration = Run(Co_Regenerate());
    }

    protected override void LeaveTrace() => rubble?.Copy(Object.Parent, Object.LocalPosition);

    protected bool IsDirectlyForwardWallOf(Player hero) =>
        hero.ThisGrid is null
        || ThisGrid is null
        || GridRepository.Instance.GetGridInDirection(hero.ThisGrid, hero.Direction) == ThisGrid;

    /// <summary>
    /// Breaks the wall for a pickaxe. Without one the wall stays, as if the last blow had never come.
    /// </summary>
    DamageTaken Fall()
    {
        if (TrySpendPickaxe())
        {
            BreakObstacle();
            return new(1);
        }
        SetDurability(1);
        _regeneration = Run(Co_Regenerate());
        TellOfMissingPickaxe();
        return default;
    }

    /// <summary>A hero breaks only the wall straight ahead of him, however wide his blow is.</summary>
    bool IsDestroyWallEffective(DamageInfo info) =>
        info.DestroyWall && (info.Attacker?.Get<Player>() is not { } hero || IsDirectlyForwardWallOf(hero));

    /// <summary>False for attacks over a wide area, which would make all walls of the room sound at once.</summary>
    static bool ShouldPlayWallHitSound(DamageInfo info) =>
        info.AttackData is not { } attack
        || !attack.suppressWallHitSound
            && (attack.isNormalAttack || !attack.synergyTags.HasFlag(AttackSynergyTag.Area));

    static bool TrySpendPickaxe()
    {
        ItemManager bag = ItemManager.Instance;
        int before = bag.Pickaxes;
        if (!bag.UsePickaxe(1))
            return false;
        EventManager.Instance.BroadcastWallPickaxeConsumed(before - bag.Pickaxes);
        return true;
    }

    /// <summary>The lessons that led the hero to the wall are over.</summary>
    static void TellLessons()
    {
        TutorialManager lessons = TutorialManager.Instance;
        lessons.HideTutorialEffects(TutorialFloorTriggerType.Guide_Obstacle, TutorialFloorTriggerType.Guide_Pickaxe);
        if (lessons.IsTutorialActive)
            lessons.NotifyTutorialSignal(LessonSignal.PickaxeUsed);
    }

    /// <summary>
    /// Without this, many players think after the first blow that the wall can't be broken. A hero who was sent to it
    /// goes on by himself, but not in a fight.
    /// </summary>
    void TellOfNextBlow(Player hero)
    {
        // Any higher it would rise to what stands behind the wall, and seem to speak of that.
        const float RisesFrom = -0.2f;
        if (!IsPaidFor)
            TellOfMissingPickaxe();
        else if (!hero.thisController.IsOnErrand || IsSpared)
            InGameMessageManager.Instance.ShowLocalizedMessage(
                "UI_Wall_Again",
                Object,
                InGameMessageManager.Warning,
                RisesFrom
            );
    }

    void TellOfMissingPickaxe() =>
        InGameMessageManager.Instance.ShowLocalizedMessage(
            ItemManager.Instance.Pickaxes > 0 ? "UI_Too_Few_Pickaxes" : "UI_No_Pickaxe",
            Object,
            InGameMessageManager.Warning
        );

    void GetDropItem()
    {
        LootTable table = DataManager.Instance.LootDB.GetLootTable(dropTableID);
        var loot = new HiddenLoot(this, OwnRoom, SourceType);
        if (
            loot.Roll(DropRoll).NextDouble() < dropChance
            && table.GetDrop(loot.Roll(SourceType), isWorldDrop: true) is { } item
        )
            loot.Drop(item);
    }

    IEnumerator Co_Regenerate()
    {
        yield return Wait.Seconds(regenerationTime);
        SetDurability(maxDurability);
    }
}
