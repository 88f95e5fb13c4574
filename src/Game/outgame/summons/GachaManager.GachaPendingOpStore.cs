using Engine;
using OutGame.Auth;

public sealed partial class GachaManager
{
    /// <summary>
    /// Remembers the last draw of each kind until the player has seen what it brought. If he asks for the same again
    /// before that, the same key is sent, and the server repeats its answer without taking a price. Any other wish gets
    /// a new key.
    /// </summary>
    public static class GachaPendingOpStore
    {
        /// <summary>Between the key and the wish in a stored text.</summary>
        const char Bar = '|';

        static KeyValueStore Store => Game.Of<KeyValueStore>();
        static HashSet<string> Seen => Game.Own<Answered>().All;

        /// <summary>
        /// The key for a wish, which is on the disk before it is sent. Empty when the disk refuses: then nothing may be
        /// drawn.
        /// </summary>
        /// <param name="paramsSignature">What tells this wish from others of its kind.</param>
        public static string GetOrCreateKey(string opKind, string paramsSignature, Func<string> newKeyFactory)
        {
            string place = PrefsKey(opKind),
                key;
            string? unanswered = FindUnanswered(opKind);
            if (unanswered == paramsSignature)
                key = Store.GetText(place).Split(Bar)[0];
            else
            {
                if (unanswered is not null)
                    Log.Warning($"[summons] the player owns what \"{unanswered}\" has brought, but won't be shown it");
                key = newKeyFactory();
                Store.SetText(place, $"{key}{Bar}{paramsSignature}");
            }
            if (Store.Flush())
                return key;
            // A wish that was never sent isn't one without an answer.
            if (unanswered != paramsSignature)
                Store.Delete(place);
            return "";
        }

        public static bool HasPendingKey(string opKind, string paramsSignature) =>
            MatchesPendingSignature(Store.GetText(PrefsKey(opKind)), paramsSignature);

        /// <summary>The last wish of a kind, if its answer was lost.</summary>
        internal static string? FindUnanswered(string opKind)
        {
            string kept = Store.GetText(PrefsKey(opKind));
            return IsWhole(kept) && !Seen.Contains(kept) ? kept[(kept.IndexOf(Bar) + 1)..] : null;
        }

        public static bool MatchesPendingSignature(string raw, string paramsSignature) =>
            IsWhole(raw) && raw.AsSpan(raw.IndexOf(Bar) + 1).SequenceEqual(paramsSignature);

        public static void Clear(string opKind)
        {
            Seen.Remove(Store.GetText(PrefsKey(opKind)));
            Store.Delete(PrefsKey(opKind));
            Store.Flush();
        }

        /// <summary>
        /// Notes that a draw was answered, so that the next wish gets a new key. The old key stays stored until the
        /// player has seen a picture of what came. If the game ends before that, he can ask again and see it.
        /// </summary>
        /// <returns>The stored text, for <see cref="ClearAnswered"/>.</returns>
        internal static string MarkAnswered(string key, string paramsSignature)
        {
            string answered = $"{key}{Bar}{paramsSignature}";
            Seen.Add(answered);
            return answered;
        }

        /// <summary>Forgets a wish that was answered, unless there is a newer one by now.</summary>
        internal static void ClearAnswered(string opKind, string answered)
        {
            if (Store.GetText(PrefsKey(opKind)) == answered)
                Clear(opKind);
            else
                Seen.Remove(answered);
        }

        /// <summary>
        /// The stored text of the last wish of a kind, for <see cref="PutBack"/>. Null if that was answered.
        /// </summary>
        internal static string? Unanswered(string opKind) =>
            FindUnanswered(opKind) is null ? null : Store.GetText(PrefsKey(opKind));

        /// <summary>
        /// Called when the server has refused a newer wish. That has taken nothing, so the player can still ask what
        /// the one before it has brought. Does nothing if there is an even newer one by now.
        /// </summary>
        internal static void PutBack(string opKind, string unanswered)
        {
            if (Store.Has(PrefsKey(opKind)))
                return;
            Store.SetText(PrefsKey(opKind), unanswered);
            Store.Flush();
        }

        /// <summary>The account is looked up each time: another one may play by now.</summary>
        static string PrefsKey(string opKind) =>
            $"gacha_pending:{(AuthRuntimeContext.Uid is { Length: > 0 } uid ? uid : "anon")}:{opKind}";

        static bool IsWhole(string raw) => raw.IndexOf(Bar) is > 0 and var bar && bar < raw.Length - 1;

        sealed class Answered
        {
            public HashSet<string> All { get; } = [];
        }
    }
}
