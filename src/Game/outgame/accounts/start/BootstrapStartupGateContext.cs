/*
 * Carries the gate's answer from the code that asks to the code that acts on it, through one State
 * object that Game.Own hands out. The order is MarkRunning, then SetResult, then
 * TryConsumeResolvedResult, which clears everything again. SetResult leaves the active flag as it
 * is, so an answer that arrives without MarkRunning is stored but can't be consumed.
 */
using System.Diagnostics.CodeAnalysis;
using Engine;

namespace OutGame.Boot;

/// <summary>How far the start of the game has come, and what the gate has said to it.</summary>
public static class BootstrapStartupGateContext
{
    public const string BootstrapProfileName = "bootstrap_gate";

    public static BootstrapFlowStatus Status => Game.Own<State>().Status;
    public static StartupGateResult? Result => Game.Own<State>().Result;
    public static bool IsBootFlowActive => Game.Own<State>().IsActive;
    public static bool HasResolvedResult =>
        Status is BootstrapFlowStatus.Passed or BootstrapFlowStatus.Blocked or BootstrapFlowStatus.Failed;

    public static void Reset() => Set(isActive: false, BootstrapFlowStatus.NotStarted, null);

    /// <summary>
    /// Also drops an earlier answer, so that a new check can't hand out the old one.
    /// </summary>
    public static void MarkRunning() => Set(isActive: true, BootstrapFlowStatus.Running, null);

    /// <summary>
    /// The status follows the decision alone: a soft pass has the decision Passed and becomes
    /// Passed, while FailedTransient becomes Failed.
    /// </summary>
    public static void SetResult(StartupGateResult result) =>
        Set(
            IsBootFlowActive,
            result.Decision switch
            {
                StartupGateDecision.Passed => BootstrapFlowStatus.Passed,
                StartupGateDecision.BlockedByMaintenance or StartupGateDecision.BlockedByForceUpdate =>
                    BootstrapFlowStatus.Blocked,
                _ => BootstrapFlowStatus.Failed,
            },
            result
        );

    /// <summary>Hands the gate's answer out once, and forgets it.</summary>
    public static bool TryConsumeResolvedResult([NotNullWhen(true)] out StartupGateResult? result)
    {
        // Read before Reset, which would clear it. A second call finds the flow inactive and
        // returns false.
        result = IsBootFlowActive && HasResolvedResult ? Result : null;
        if (result is null)
            return false;
        Reset();
        return true;
    }

    /// <summary>
    /// The three values are written together here, so that a status doesn't stay beside the result
    /// of another check.
    /// </summary>
    static void Set(bool isActive, BootstrapFlowStatus status, StartupGateResult? result)
    {
        State state = Game.Own<State>();
        state.IsActive = isActive;
        state.Status = status;
        state.Result = result;
    }

    sealed class State
    {
        public bool IsActive { get; set; }
        public BootstrapFlowStatus Status { get; set; }
        public StartupGateResult? Result { get; set; }
    }
}

public enum BootstrapFlowStatus
{
    /// <summary>
    /// Being 0, this is also the status of a State that nobody has set.
    /// </summary>
    NotStarted = 0,
    Running = 1,
    Passed = 2,
    Blocked = 3,
    Failed = 4,
}
