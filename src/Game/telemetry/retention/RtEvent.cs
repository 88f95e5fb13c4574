/*
 * Names the events of retention telemetry as constants, and lists the same names in All. The list
 * is written by hand, so a new constant is missing from it until it is added there too.
 */
namespace OutGame.Analytics;

/// <summary>The events of <see cref="RetentionTelemetry"/>.</summary>
public static class RtEvent
{
    public const string Visit = "rt_visit";
    public const string State = "rt_state";
    public const string Loadout = "rt_loadout";
    public const string Run = "rt_run";
    public const string Action = "rt_action";
    public const string Cost = "rt_cost";
    public const string Reward = "rt_reward";
    public const string Content = "rt_content";
    public const string Wait = "rt_wait";

    public static IReadOnlyList<string> All { get; } =
    [Visit, State, Loadout, Run, Action, Cost, Reward, Content, Wait];
}
