using Engine;

namespace OutGame.Backend;

/// <summary>
/// Tells players why the server hasn't done what they wanted. Each reason has a text of its own, such as
/// "refused.ERR_PURCHASE_LIMIT", which lies with the texts of the subject that it belongs to.
/// </summary>
public static class Refusals
{
    /// <summary>What the player reads without an answer, or when its reason has no text.</summary>
    public const string Failed = "UI_Auth_RequestFailed_Info";

    /// <summary>The same for what costs something.</summary>
    public const string Unanswered = "refused.unanswered",
        NotPaid = "UI_PurchaseFailed_Info";

    /// <summary>The same for a reward.</summary>
    public const string Offline = "dq_network_error",
        Unclaimed = "dq_claim_failed";

    /// <summary>Tells the player in a short message that his wish wasn't granted, and why.</summary>
    /// <param name="reason">As <see cref="ServerAnswer{T}.Refused"/> says it: null without an answer.</param>
    /// <param name="unanswered">
    /// What he reads without an answer. Sweeps and boards of prizes cost something, but when the server refuses, the
    /// sentence of this method is given for them.
    /// </param>
    public static void Tell(string? reason = null, string unanswered = Failed) =>
        SystemMessages.Refuse(reason is null ? unanswered : Find(reason) ?? Failed);

    /// <summary>
    /// The same for a wish that costs something. Whoever gets no reason reads that he has paid nothing, and whoever
    /// gets no answer that he won't pay twice.
    /// </summary>
    public static void TellUnpaid(string? reason = "")
    {
        if ((reason is null ? Unanswered : Find(reason)) is { } sentence)
            SystemMessages.Refuse(sentence);
        else
            SystemMessages.Refuse(NotPaid, SystemMessages.ShortSeconds);
    }

    /// <summary>The same for a reward.</summary>
    /// <param name="sentence">What he reads without a reason, if the subject has its own words for it.</param>
    public static void TellUnclaimed(string? reason = "", string sentence = Unclaimed) =>
        SystemMessages.Refuse(reason is null ? Offline : Find(reason) ?? sentence);

    /// <summary>Tells the player that he has a reward already.</summary>
    public static void TellTakenElsewhere()
    {
        const float Seconds = 4;
        SystemMessages.Refuse("event.taken_elsewhere", Seconds);
    }

    /// <summary>The reason in an answer that refuses; null for one that grants.</summary>
    public static string? In(object answer) =>
        answer.GetType().GetField("ok")?.GetValue(answer) is false
            ? answer.GetType().GetField("error")?.GetValue(answer) as string ?? ""
            : null;

    /// <summary>Whether the player has too little to pay with. Each subject of the server names it anew.</summary>
    public static bool IsShortage(string? reason) =>
        reason is not null && (reason.Contains("NOT_ENOUGH") || reason.Contains("INSUFFICIENT"));

    /// <summary>
    /// The key of the text for that reason. Shortages share one, unless they have their own. Null if there is none.
    /// </summary>
    public static string? Find(string? reason)
    {
        if (string.IsNullOrEmpty(reason))
            return null;
        string key = "refused." + reason;
        if (Game.Of<Texts>().Find(key) is not null)
            return key;
        if (IsShortage(reason))
            return "refused.short";
        Log.Warning($"[server] there is no text \"{key}\"");
        return null;
    }
}
