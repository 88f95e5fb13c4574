/// <summary>The game can't start. The sentence tells the player why.</summary>
class CannotStartException(FormattableString sentence) : Exception(FormattableString.Invariant(sentence))
{
    public FormattableString Sentence => sentence;
}
