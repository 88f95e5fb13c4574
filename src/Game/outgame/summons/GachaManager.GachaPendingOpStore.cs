using Engine;
using OutGame.Auth;

/// <inheritdoc cref="GachaManager"/>
public sealed partial class GachaManager
{
    /// <summary>
    /// Draws whose answer nobody has seen, one of each kind for each account. Whoever asks for the same again sends the
    /// same key, so the server tells what it drew then; whoever asks for something else gets a new one.
    /// </summary>
    public static class GachaPendingOpStore
    {
        const char Bar = '|';

        static KeyValueStore Store => Game.Of<KeyValueStore>();
        static HashSet<string> Seen => Game.Own<Answered>().All;

        /// <summary>
        /// The key for a wish, which is on the disk before it is sent. Empty when the disk refuses: then nothing may be
        /// drawn.
        /// </summary>
        /// <param name="paramsSignature">All that tells this wish from others of its kind.</param>
        public static string GetOrCreateKey(string opKind, string paramsSignature, Func<string> newKeyFactory)
        {
            string kept = Store.GetText(PrefsKey(opKind));
            string key;
            if (MatchesPendingSignature(kept, paramsSignature) && !Seen.Contains(kept))
                key = kept[..kept.IndexOf(Bar)];
            else
            {
                if (IsWhole(kept) && !Seen.Contains(kept))
                    Log.Warning(
                        $"[summons] nobody will see what \"{kept[(kept.IndexOf(Bar) + 1)..]}\" has brought; it is "
                            + "the player's all the same"
                    );
                key = newKeyFactory();
                Store.SetText(PrefsKey(opKind), $"{key}{Bar}{paramsSignature}");
            }
            return Store.Flush() ? key : "";
        }

        public static bool HasPendingKey(string opKind, string paramsSignature) =>
            MatchesPendingSignature(Store.GetText(PrefsKey(opKind)), paramsSignature);

        public static bool MatchesPendingSignature(string raw, string paramsSignature) =>
            IsWhole(raw) && raw.AsSpan(raw.IndexOf(Bar) + 1).SequenceEqual(paramsSignature);

        public static void Clear(string opKind)
        {
            if (!Store.Has(PrefsKey(opKind)))
                return;
            Seen.Remove(Store.GetText(PrefsKey(opKind)));
            Store.Delete(PrefsKey(opKind));
            Store.Flush();
        }

        /// <summary>
        /// The answer to this key is here, and the next wish is a new one. It is forgotten only when the player has had
        /// a picture of what came: should the game end before, he asks again and sees it.
        /// </summary>
        /// <returns>The text to forget then.</returns>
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
