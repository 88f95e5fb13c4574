/*
 * Update gathers the attack shapes in a square of cells around the warden and puts out the hero
 * projectiles among them that were fired from outside that square. Where a shot started decides,
 * not where it is now, so a hero who stands within the field can still shoot the warden.
 */
using System.Numerics;
using Engine;

/// <summary>Heroes' projectiles disappear at the edge of its field. Only those that start inside can hit it.</summary>
sealed class WardenElite(Enemy enemy) : EliteRule(enemy)
{
    const int Radius = 2;

    readonly List<Shape> _touched = [];

    public override EliteVariantType Variant => EliteVariantType.Warden;
    protected override string Aura => "warden-aura";

    protected override void Update()
    {
        if (Enemy.ThisGrid is not { } middle)
            return;
        _touched.Clear();
        // Two cells to each side and its own make a box 5 wide, centred on its cell.
        Enemy.Game.Contacts.InBox(
            new Vector2(middle.x, middle.y),
            new Vector2(2 * Radius + 1),
            0,
            Enemy.Game.Contacts.MaskOf(AttackCollider.Layer),
            _touched
        );
        foreach (Shape shape in _touched)
            if (shape.Object.GetInParents<ModuleExecutor>() is { } shot && IsFromOutside(shot, middle))
                PutOut(shot);
    }

    static bool IsFromOutside(ModuleExecutor shot, Grid middle)
    {
        if (
            !shot.Context.AttackData.synergyTags.HasFlag(AttackSynergyTag.Projectile)
            || shot.OwnerCharacter is not Player
        )
            return false;
        Vector2Int from = RoomRngKeyUtility.ToGridPos(shot.startPosition);
        // The larger of the two offsets counts, which gives a square: a start 2 cells away is
        // inside, 3 is outside.
        return Math.Max(Math.Abs(from.x - middle.x), Math.Abs(from.y - middle.y)) > Radius;
    }

    /// <summary>The field flashes. If the shot burst there, it would seem to have hit something.</summary>
    void PutOut(ModuleExecutor shot)
    {
        Content effects = Game.Of<Content>();
        Pool.Get(effects.Get<Template>("warden-stop"), new(shot.Position.X, shot.Position.Y));
        Pool.Get(effects.Get<Template>("warden-flare"), Enemy.Object.Position);
        shot.DespawnWithoutEndEffects();
    }
}
