using System.Reflection;
using Engine;

/// <summary>
/// Finds what an effect has left behind after its end: changed numbers of hero and run, and listeners that are still
/// there.
/// </summary>
public static class Traces
{
    const BindingFlags Fields =
        BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <param name="countsComponents">
    /// Foes, screens and the hero's own parts come and go while a room is played, and listen, too.
    /// </param>
    public static (string Name, float Value)[] Of(Player hero, bool countsComponents = true)
    {
        AttributeSystem stats = hero.AttributeSystem;
        object?[] tellers =
        [
            EventManager.Instance,
            hero,
            stats,
            hero.AttackSystem,
            hero.HealthSystem,
            hero.MoveSystem,
            hero.thisController,
            hero.ConditionHandler,
        ];
        return
        [
            .. Enum.GetValues<StatType>().Select(stat => (stat.ToString(), stats.GetCalculateStat(stat))),
            .. NumbersOf(stats.Tuning),
            .. NumbersOf(KarmaRuntimeModifiers.Tuning),
            .. tellers
                .OfType<object>()
                .Select(teller =>
                    ($"listeners of {teller.GetType().Name}", (float)ListenersOf(teller, countsComponents))
                ),
            ("the blessings' time", BlessingTimeHelper.GlobalTimeScale),
            ("sight", PlayerVisionModifiers.For(hero).Multiplier),
        ];
    }

    /// <summary>A switch counts as 1 or 0.</summary>
    static IEnumerable<(string Name, float Value)> NumbersOf(object tuning) =>
        tuning
            .GetType()
            .GetProperties()
            .Where(property => property.PropertyType.IsPrimitive)
            .Select(property => (property.Name, Convert.ToSingle(property.GetValue(tuning))));

    static int ListenersOf(object teller, bool countsComponents)
    {
        int count = 0;
        for (Type? type = teller.GetType(); type is not null && type != typeof(Component); type = type.BaseType)
            count += type.GetFields(Fields)
                .Select(field => field.GetValue(teller))
                .OfType<MulticastDelegate>()
                .Sum(told =>
                    told.GetInvocationList().Count(one => countsComponents || !IsOfComponent(one.Method.DeclaringType))
                );
        return count;
    }

    /// <summary>Whether the type is a component, or lies inside one, as lambdas do.</summary>
    static bool IsOfComponent(Type? type) =>
        type is not null && (type.IsAssignableTo(typeof(Component)) || IsOfComponent(type.DeclaringType));
}
