/*
 * Takes an effect from the pool, drops the Z of its position and optionally scales it; without a
 * template it returns null.
 */
using System.Numerics;
using Engine;

/// <summary>Effects that go with an attack and may grow with its range.</summary>
public static class AttackVisualEffectSpawner
{
    public static SceneObject? Spawn(
        AttackData attackData,
        Vector3 position,
        Template? template,
        bool scaleWithColliderRange,
        float angle = 0
    )
    {
        if (template is null)
            return null;
        SceneObject effect = Pool.Get(template, new(position.X, position.Y), angle);
        // A range of 3 over a base of 2 multiplies the scale by 1.5; the check avoids dividing by
        // zero.
        if (scaleWithColliderRange && attackData.visualData.baseColliderRange > 0)
            effect.LocalScale *= attackData.colliderData.colliderRange / attackData.visualData.baseColliderRange;
        return effect;
    }
}
