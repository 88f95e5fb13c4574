/*
 * Each frame LateUpdate either moves one ghost to the landing cell, making it when first needed,
 * or gives it back through Hide.
 */
using System.Numerics;
using Engine;

/// <summary>While the hero charges, shows a ghost of him where his dash would end.</summary>
public sealed class DashLanding : Component
{
    public required Template ghost;

    Figure? _shown;

    PlayerWarrior Hero => field ??= Object.Need<PlayerWarrior>();
    Figure Seen => field ??= Hero.ChildTransform.Need<Figure>();

    protected override void LateUpdate()
    {
        if (!Hero.IsChargingActiveSkill || Hero.Landing is not { } landing || landing == Hero.ThisGrid)
        {
            Hide();
            return;
        }
        // Adds the figure's current offset from this object, so the ghost sits over its cell as
        // the figure does here.
        Vector2 place = Character.PlaceOf(landing) + Seen.Object.Position - Object.Position;
        _shown ??= Ghost.Of(Seen, ghost, place);
        _shown.Object.Position = place;
        _shown.Object.LocalScale = Seen.Object.LocalScale;
    }

    protected override void Disabled() => Hide();

    void Hide()
    {
        Pool.Return(_shown?.Object);
        // Forgotten once returned, so the next charge makes a new ghost.
        _shown = null;
    }
}
