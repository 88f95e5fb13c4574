/*
 * Shows a crown on the hero and drops healing slimes when he is damaged. Begin subscribes
 * MaybeDrop, puts on the crown and registers the cleanup that returns both crown and remaining
 * slimes to their pools. RecalculateStats supplies the drop chance and the share of the damage
 * that a slime heals.
 */
using System.Numerics;
using Engine;

public sealed class SlimeKingBuff : BlessBuff
{
    public required SlimeKingSlimeItem slimeDropItem;
    public required float crownScale;

    /// <summary>In cells above the hero's feet.</summary>
    public required float crownHeight;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveSlimeKingEffect(player, instance, this);
}

/// <summary>The hero wears a crown. When he is hurt, a slime may drop that heals him if he picks it up.</summary>
public sealed class ActiveSlimeKingEffect(Player player, BlessInstance instance, SlimeKingBuff buff)
    : BlessingEffect(player, instance)
{
    /// <summary>
    /// The slimes dropped so far, kept so that those still on the floor can be removed when the
    /// effect ends.
    /// </summary>
    readonly List<Ref<ItemEntity>> _drops = [];
    float _dropChance,
        _healRatio;

    protected override void Begin()
    {
        OnDamaged(MaybeDrop);
        WearCrown();
        AtEnd(() =>
        {
            foreach (Ref<ItemEntity> slime in _drops)
                slime.Now?.ReturnToPoolWithoutPickup();
        });
    }

    protected override void RecalculateStats()
    {
        _dropChance = ValueOf(BlessTag.Chance);
        _healRatio = ValueOf(BlessTag.Scale);
    }

    void WearCrown()
    {
        SceneObject crown = ShowOn(Hero.ChildTransform, BlessEffectType.SlimeKingCrown);
        crown.LocalPosition = new(0, buff.crownHeight);
        crown.LocalAngle = 0;
        crown.LocalScale = new(buff.crownScale);
        Ref<SceneObject> worn = crown;
        AtEnd(() => Pool.Return(worn.Now));
    }

    void MaybeDrop(DamageInfo hit)
    {
        if (
            !Rolls(_dropChance)
            || Hero.ThisGrid is not { } own
            || GameManager.Instance.CurrentRoom is not { IsAlive: true } room
        )
            return;
        // A hit without a point leaves the default vector, so the slime then starts from the
        // effect's own place.
        Vector3 from = hit.HitPoint == default ? Place : hit.HitPoint;
        // With a ratio of 0.5, a hit that took 3 gives 1.5, rounded to 2. The lower bound of 1
        // keeps a slime from tiny hits useful.
        Item slime = buff.slimeDropItem.Bind(Math.Max(1, (int)MathF.Round(_healRatio * hit.Taken)));
        // Slimes that are gone are dropped from the list here, or it would grow with each drop.
        _drops.RemoveAll(static drop => drop.Now is null);
        _drops.Add(ItemEntity.Drop(slime, room, FreeCells.PickNear(own).vector3Pos, "", from));
        Put(BlessEffectType.SlimeKingSplash, new(from.X, from.Y));
        FlashIcon();
    }
}
