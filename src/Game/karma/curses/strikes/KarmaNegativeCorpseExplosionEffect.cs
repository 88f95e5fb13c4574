/*
 * Listens for enemy deaths while the card works and starts a separate countdown for each fallen
 * enemy that lies on a cell. The countdown runs on the KarmaManager and not on the card, shows the
 * glowing cells, waits, and takes them back before it bursts. The burst then looks for heroes
 * where they stand at that moment, so one who has walked out of reach is spared. Glow and Reaches
 * share explosionRangeTiles and must cover the same cells.
 */
using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>Fallen enemies burst a moment later. The cells around them glow until then.</summary>
public sealed class KarmaNegativeCorpseExplosionEffect : KarmaNegativeEffect
{
    /// <summary>The damage, in percent of the hero's highest health.</summary>
    public required float maxHpPercent;
    public required float minDelaySeconds,
        maxDelaySeconds;

    /// <summary>How many cells the burst reaches in each direction.</summary>
    public required int explosionRangeTiles;
    public required BlessEffectType explosionEffectType;

    public override void Begin(WorkingCard card)
    {
        EventManager events = EventManager.Instance;
        card.Listen(() => events.OnEnemyDied += BurstSoon, () => events.OnEnemyDied -= BurstSoon);

        void BurstSoon(Enemy fallen)
        {
            if (GridRepository.Instance.GetGridAt(new Vector3(fallen.Object.Position, 0)) is not { } cell)
                return;
            // It bursts even if the curse ends meanwhile, since the cells glow already.
            KarmaManager karma = KarmaManager.Instance;
            // The delay is drawn once here, so the glow and the countdown get the same length.
            karma.Run(Co_Burst(card, karma.Clock, cell, Game.Of<IChance>().Between(minDelaySeconds, maxDelaySeconds)));
        }
    }

    /// <summary>
    /// Round takes halves to the even number: 12.5 is shown as 12, though the damage still uses
    /// 12.5.
    /// </summary>
    public override object[] GetDescriptionArguments() => [(int)MathF.Round(maxHpPercent)];

    public override void Check(ContentCheck check)
    {
        base.Check(check);
        check.That(minDelaySeconds >= 0, minDelaySeconds);
        check.That(maxDelaySeconds >= minDelaySeconds, maxDelaySeconds);
        // A range of 0 is allowed and strikes only the cell of the fallen enemy.
        check.That(explosionRangeTiles >= 0, explosionRangeTiles);
    }

    IEnumerator Co_Burst(WorkingCard card, Clock clock, Grid cell, float seconds)
    {
        RoomController? room = GameManager.Instance.CurrentRoom;
        // Red must mean that it hurts.
        List<Ref<SceneObject>> glowing = card.Hero.HasTrapImmunity() ? [] : Glow(cell, seconds);
        double end = clock.Time + seconds;
        try
        {
            while (!clock.IsOver(end))
            {
                // The room is compared after the pause and before the clock is asked again, so a
                // burst that falls due in the frame of a room change is dropped too.
                yield return null;
                // The hero has left the room, and nothing bursts there any more.
                if (GameManager.Instance.CurrentRoom != room)
                    yield break;
            }
        }
        finally
        {
            // Stands in finally because the glow must also go when the room change ends the
            // routine early.
            foreach (Ref<SceneObject> one in glowing)
                Pool.Return(one.Now);
        }
        Burst(card, cell);
    }

    void Burst(WorkingCard card, Grid cell)
    {
        var place = new Vector2(cell.x, cell.y);
        ObjectPoolManager.Instance.Get<Effect>((int)explosionEffectType, place, category: EffectCategory.Bless);
        Sfx.PlayAt(SoundOf(explosionEffectType), place);
        // Loops over a copy, since damage to a hero may change the list of players.
        foreach (Player hero in GameManager.AllPlayers.ToArray())
        {
            if (
                hero is not { IsAlive: true, HealthSystem: var health, StruckGrid: { } stands }
                || !Reaches(cell, stands)
            )
                continue;
            var hit = new DamageInfo
            {
                DamageAmount = health.GetAmountFromMaxHpPercent(maxHpPercent / 100),
                Target = hero,
                HitPoint = new(hero.Object.Position, 0),
                IsFromTrap = true,
                SparesLife = CombatTargets.AreBeaten,
            };
            // The sign appears only if the hit had a result, not when it came to nothing.
            if (health.TakeDamage(hit) != default)
                card.ShowOn(hero);
        }
    }

    List<Ref<SceneObject>> Glow(Grid middle, float seconds)
    {
        List<Ref<SceneObject>> glowing = [];
        foreach (Grid cell in new CellSquare(middle, explosionRangeTiles))
            glowing.Add(DangerArea.Show(cell, seconds, outlastsFight: true));
        return glowing;
    }

    /// <summary>
    /// The larger of the two distances counts, so the reach is a square: with range 1, (4,4)
    /// reaches (5,5) but not (6,4).
    /// </summary>
    bool Reaches(Grid from, Grid to) =>
        Math.Max(Math.Abs(from.x - to.x), Math.Abs(from.y - to.y)) <= explosionRangeTiles;

    /// <summary>A burst that isn't listed here is silent.</summary>
    static SfxId SoundOf(BlessEffectType burst) =>
        burst switch
        {
            BlessEffectType.SuperNova => SfxId.Blessing_Nova,
            BlessEffectType.BlueSuperNova => SfxId.Blessing_IceNova,
            BlessEffectType.ExplosiveMushroom => SfxId.Blessing_ExplosiveMushroomSpawn,
            BlessEffectType.BoundHeart => SfxId.Blessing_Javelin,
            BlessEffectType.BlackLight => SfxId.Blessing_BlackLightSpawn,
            _ => SfxId.None,
        };
}
