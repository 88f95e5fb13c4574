using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// Celebrates the death of this enemy, such as at the end of a lesson: golden light shines behind the hero for a
/// moment.
/// </summary>
public sealed class Triumph : Component
{
    public required Template glory;
    public SfxId sound = SfxId.UI_EquipGacha_UpgradeSuccess1;
    public float seconds = 1.8f;

    protected override void Enabled() => EventManager.Instance.OnEnemyDied += Fell;

    protected override void Disabled() => EventManager.Instance.OnEnemyDied -= Fell;

    void Fell(Enemy foe)
    {
        if (foe.Object != Object || GameManager.Instance.ActivePlayer is not { IsDie: false } hero)
            return;
        Sfx.PlayAt(sound, hero.Object.Position);
        hero.Run(Co_Shine(hero, glory, seconds));
    }

    /// <summary>The hero runs this, since the enemy will be gone soon.</summary>
    static IEnumerator Co_Shine(Player hero, Template glory, float seconds)
    {
        SceneObject shine = Pool.Get(glory, hero.Object.Position);
        try
        {
            var drawn = new List<Drawn>();
            shine.GetAllInChildren(drawn, alsoInactive: true);
            for (double end = hero.Clock.Time + seconds; !hero.Clock.IsOver(end); )
            {
                shine.Position = hero.Object.Position;
                foreach (Drawn part in drawn)
                    part.order = hero.Renderer.order - 1;
                yield return null;
            }
        }
        finally
        {
            Pool.Return(shine);
        }
    }
}
