/*
 * Measures the same crowd scene three times: with all its blessings, without the loud ones, and
 * with none. In each, the local function Charge holds and releases D by the game's clock, while a
 * handler counts the blessing effects that are activated. The conditions given to the crowd pick
 * steps in which the hero is charging, and then only those without such an effect.
 */
using System.Text.Json;
using Engine;

/// <summary>
/// A hero with all blessings that build something up charges among forty foes who stand still, again and again.
/// </summary>
static class ChargeTimes
{
    const int WarmUpSeconds = 20;
    const double SecondsOfCharge = 4,
        SecondsBetween = 1;

    /// <summary>What these let go of flies and burns on, and goes on leaving damage numbers.</summary>
    static readonly IReadOnlyList<string> _loud =
    [
        "poison-mist",
        "tomato-festival",
        "tentacle-transmutation",
        "mini-black-hole",
    ];

    [Trial(
        "--charge",
        "measures what a step costs while a hero with all blessings that build up charges beside forty foes"
    )]
    public static int Measure(int seconds)
    {
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    all = Measure(seconds, static _ => true),
                    quiet = Measure(seconds, static record => !_loud.Contains(record.Name)),
                    none = Measure(seconds, static _ => false),
                }
            )
        );
        return 0;
    }

    static object Measure(int seconds, Func<Bless, bool> isMeant)
    {
        using var crowd = new BlessedCrowd("scene-blessings-builds", isMeant: isMeant);
        (int told, int toldBefore, double change, bool isHeld) = (0, 0, 0, false);
        // told counts activated effects. Warming up counts too, so it is set back to zero before
        // the first real measurement.
        EventManager.Instance.OnBlessingEffectActivated += _ => told++;
        crowd.Measure(WarmUpSeconds, Charge);
        told = 0;
        StepTimes charge = crowd.Measure(seconds, Charge, () => crowd.Hero.IsChargingActiveSkill);
        // Copied now, because told goes on rising during the second measurement.
        int stacks = told;
        StepTimes betweenStacks = crowd.Measure(seconds, Charge, () =>
            crowd.Hero.IsChargingActiveSkill && told == toldBefore
        );
        return new
        {
            charge,
            stacks,
            betweenStacks,
        };

        // Holds D for four seconds and lets go for one, over and over. Its state lives outside it,
        // so the rhythm runs on from one measurement into the next. As change begins at 0, the
        // first call already presses the key.
        void Charge()
        {
            // Noted before anything can return, so told == toldBefore means that no effect came
            // since this call.
            toldBefore = told;
            if (crowd.Driver.Game.Clock.RealTime < change)
                return;
            isHeld = !isHeld;
            change = crowd.Driver.Game.Clock.RealTime + (isHeld ? SecondsOfCharge : SecondsBetween);
            if (isHeld)
                crowd.Driver.KeyDown(Key.D);
            else
                crowd.Driver.KeyUp(Key.D);
        }
    }
}
