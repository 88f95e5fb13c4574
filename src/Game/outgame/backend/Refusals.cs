using Engine;

namespace OutGame.Backend;

/// <summary>
/// Why the server doesn't grant what a player wanted, in one plain sentence for each reason: the text
/// "refused.ERR_PURCHASE_LIMIT", in the file of the subject that refuses.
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

    /// <summary>The key of the sentence for that reason; null when it has none.</summary>
    public static string? Find(string reason)
    {
        if (reason.Length == 0)
            return null;
        string key = "refused." + reason;
        if (Game.Of<Texts>().Find(key) is not null)
            return key;
        Log.Warning($"[server] there is no text \"{key}\"");
        return null;
    }
}
