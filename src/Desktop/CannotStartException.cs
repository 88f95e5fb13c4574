/// <summary>Nothing can be played, and the sentence says why to the player.</summary>
class CannotStartException(FormattableString sentence) : Exception(FormattableString.Invariant(sentence))
{
    public FormattableString Sentence => sentence;
}
