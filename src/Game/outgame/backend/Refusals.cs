using Engine;

namespace OutGame.Backend;

/// <summary>
/// Tells players why the server has refused something. Each reason has a text of its own, such as
/// "refused.ERR_PURCHASE_LIMIT", which lies with the texts of the subject that it belongs to.
/// </summary>
public static class Refusals
{
    public const string Other = "refused.other",
        Unanswered = "refused.unanswered";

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
    public static string? Find(string reason)
    {
        if (reason.Length == 0)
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
