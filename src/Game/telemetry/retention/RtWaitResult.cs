/*
 * Names the ways in which a wait can end as fixed texts. Timeout and Cancel are told apart from
 * Fail.
 */
namespace OutGame.Analytics;

/// <summary>How a wait ended.</summary>
public static class RtWaitResult
{
    public const string Success = "success";
    public const string Fail = "fail";
    public const string Timeout = "timeout";
    public const string Cancel = "cancel";
    public const string Unobserved = "unobserved";

    public static IReadOnlyList<string> All { get; } = [Success, Fail, Timeout, Cancel, Unobserved];
}
