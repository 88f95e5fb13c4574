/*
 * Compares the numbers that a blessing shows with what it does in play. Two tests go through the
 * content, pick the blessings whose condition carries a certain label, and give them to the hero
 * one at a time to measure the damage of their hits or the time between their activations. The
 * third measures one blessing against its sentence. Mismatches are gathered in a list, so a
 * failure names them together, and a least number of tried blessings keeps a test from passing
 * when nothing happened. Each blessing is removed before the next one, or its effects would mix
 * with the next figures.
 */
using Engine;
using Xunit;

/// <summary>The page of a blessing tells how hard its attacks strike.</summary>
public sealed class BlessingDamageTests() : BlessingFight(isLucky: true)
{
    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void Attacks_of_blessings_strike_as_hard_as_the_player_reads(int grade)
    {
        // With a small number, rounding would hide a difference.
        Hero.AttributeSystem.SetBaseStat(StatType.Attack, 1000);
        List<string> wrong = [];
        int tried = 0;
        foreach (Bless record in Driver.Content.All<Bless>())
        {
            ConditionData? told = record.buffEffect.possibleConditions.Find(condition =>
                condition.tagDisplayName?.Name == "blessing.grows.of-attack"
            );
            if (told is null)
                continue;
            Enemy[] foes = [Board.PutFoe(5, 4), Board.PutFoe(3, 4), Board.PutFoe(4, 6)];
            BlessInstance blessing = Board.Own(record, grade);
            Board.EnterRoom();
            // Cleared only after the room is entered, so hits of the blessing before and of the
            // entry itself are not measured.
            Hits.Clear();
            Board.Strike(foes[0]);
            // Up and down again brings the hero back to its cell, so the distances to the foes are
            // the same for the next blessing.
            Board.Walk(Direction.Up, Direction.Down);
            Driver.Run(2);
            float reads = Convert.ToSingle(BlessInfoPopup.FormatValuesForUI(told)[grade]),
                critical = Board.Stat(StatType.CriticalDamage);
            DamageInfo[] own = Hits.FindAll(hit => hit.AttackData != Hero.normalAttack).ToArray();
            // Adds one for a blessing that struck at all, however many hits it made.
            tried += Math.Min(1, own.Length);
            foreach (DamageInfo hit in own)
            {
                // Turns a hit back into a share of the attack. With an attack of 1000 and a
                // critical factor of 1.5, a critical hit of 675 gives 100 * 675 / 1000 / 1.5 = 45
                // %.
                float percent = 100 * hit.DamageAmount / Board.Stat(StatType.Attack) / (hit.IsCritical ? critical : 1);
                if (MathF.Abs(percent - reads) > 0.1f)
                    wrong.Add($"{record.Name}: reads {reads} %, strikes with {percent} %");
            }
            Board.Owned.RemoveBlessing(blessing.InstanceID);
            foreach (Enemy foe in foes)
                foe.HealthSystem.ForceKill();
            // Some of its attacks strike for four seconds.
            Driver.Run(3);
        }
        Assert.Empty(wrong);
        Assert.True(tried > 9, $"Only {tried} blessings have struck.");
    }

    /// <summary>Those whose time waits until they are done speak of a pause.</summary>
    [Fact]
    public void What_comes_by_itself_comes_as_often_as_the_player_reads()
    {
        const float Together = 0.5f,
            Watched = 25;
        RoomController room = Driver.EnterRoom();
        foreach (int x in new[] { 3, 5 })
        {
            Enemy foe = Board.PutFoe(x, 4);
            // The foes need enough life to outlast all the blessings, as they are placed only
            // once. The recalculation has to come before MaxHp is read.
            foe.AttributeSystem.SetBaseStat(StatType.Hp, 100_000_000);
            foe.AttributeSystem.ForceRecalculate();
            foe.HealthSystem.SetCurrentHealth(foe.MaxHp, 0);
            room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        }
        List<double> times = [];
        Driver.Manager<EventManager>().OnBlessingEffectActivated += _ =>
        {
            // Activations within half a second of the last noted one count as one. Of 4.0, 4.2 and
            // 8.0 seconds, only 4.0 and 8.0 are noted.
            if (times.Count == 0 || Driver.Game.Clock.Time > times[^1] + Together)
                times.Add(Driver.Game.Clock.Time);
        };
        List<string> wrong = [];
        int tried = 0;
        foreach (Bless record in Driver.Content.All<Bless>())
        {
            ConditionData? told = record.buffEffect.possibleConditions.Find(condition =>
                condition.tagDisplayName?.Name == "blessing.grows.every"
            );
            if (told is null)
                continue;
            BlessInstance blessing = Board.Own(record, grade: 3);
            Board.EnterRoom();
            times.Clear();
            Driver.Run(Watched);
            Board.Owned.RemoveBlessing(blessing.InstanceID);
            // The gap between the second and third activation is measured, so the wait before the
            // first plays no part. A blessing that comes less often within the 25 seconds is
            // passed over and does not count as tried.
            if (times.Count < 3)
                continue;
            tried++;
            double every = times[2] - times[1];
            if (Math.Abs(every - told.valuesByGrade[3]) > 0.1)
                wrong.Add($"{record.Name}: reads {told.valuesByGrade[3]} s, comes every {every:0.0} s");
        }
        Assert.Empty(wrong);
        Assert.True(tried > 3, $"Only {tried} blessings have come.");
    }

    [Fact]
    public void A_deep_wound_hurts_as_much_more_as_its_sentence_says()
    {
        Hero.AttributeSystem.SetBaseStat(StatType.Attack, 1000);
        Enemy foe = Board.PutFoe(5, 4);
        foe.AttributeSystem.SetBaseStat(StatType.Hp, 1_000_000);
        foe.AttributeSystem.ForceRecalculate();
        // The plain blow has to be measured before the hero owns the blessing.
        int plain = Strike();
        Bless wound = Own("deep-wound").BaseData;
        // Whole-number division drops the fraction: 1000 plain and 1300 wounded give 100 * 300 /
        // 1000 = 30, so the sentence must contain "30%".
        Assert.Contains(
            $"{100 * (Strike() - plain) / plain}%",
            Game.Of<Texts>().Get(wound.localizedDescription.Name),
            StringComparison.Ordinal
        );

        int Strike()
        {
            const int Little = 100_000;
            // Both blows start from the same life, which must be more than a blow takes, or the
            // difference would be cut off.
            foe.HealthSystem.SetCurrentHealth(Little, 0);
            Board.Strike(foe);
            Driver.Run(0.5f);
            return Little - foe.CurrentHp;
        }
    }
}
