using System.Collections.Frozen;
using System.Diagnostics.CodeAnalysis;

namespace OutGame.Analytics;

/// <summary>
/// The values that each field of these events may have. Programs that read the events know exactly these, so anything
/// else is replaced by "unknown".
/// </summary>
public static class RtAllowlist
{
    public const string Fallback = "unknown";

    static readonly FrozenDictionary<string, FrozenSet<string>> _byField = new Dictionary<string, IReadOnlyList<string>>
    {
        ["authority"] = RtAuthority.All,
        ["visit.phase"] = RtVisitPhase.All,
        ["surface"] = RtSurface.All,
        ["cohort_basis"] = RtCohortBasis.All,
        ["clock_status"] = RtClockStatus.All,
        ["run.phase"] = RtRunPhase.All,
        ["run.result"] = RtRunResult.All,
        ["action.phase"] = RtActionPhase.All,
        ["action"] = RtAction.All,
        ["reason"] = RtReason.All,
        ["restriction"] = RtRestriction.All,
        ["reward.source"] = RtRewardSource.All,
        ["reward.phase"] = RtRewardPhase.All,
        ["content.phase"] = RtContentPhase.All,
        ["content_id"] = RtContent.All,
        ["lock_reason"] = RtLockReason.All,
        ["wait.phase"] = RtWaitPhase.All,
        ["wait.result"] = RtWaitResult.All,
        ["item_kind"] = RtItemKind.All,
    }.ToFrozenDictionary(static field => field.Key, static field => field.Value.ToFrozenSet());

    public static IEnumerable<string> FieldKeys => _byField.Keys;

    public static bool IsAllowed(string field, [NotNullWhen(true)] string? value) =>
        value is not null && _byField.TryGetValue(field, out FrozenSet<string>? words) && words.Contains(value);

    /// <summary>What may be sent in that field. A field without a list takes all.</summary>
    public static string Coerce(string field, string? value) =>
        !_byField.ContainsKey(field) ? value ?? ""
        : IsAllowed(field, value) ? value
        : Fallback;
}
