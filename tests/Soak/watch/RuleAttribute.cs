/// <summary>
/// Marks what must always hold while somebody plays, and says it in a sentence. A <see cref="Watch"/> asks the method
/// twice a second for each component of its kind that is there, and it answers what is seen instead, or null:
/// <code>
/// [Rule("the keys on the screen are those he has", 2)]
/// public string? Keys(ItemDisplayUI things) => Differs(things.keyText, ItemManager.Instance.Keys);
/// </code>
/// Any class of this folder may have such methods. Each watched game has an object of its own of it, so what a rule
/// must remember can lie in its fields.
/// </summary>
/// <param name="seconds">How long it may be otherwise, such as until a number on the screen has followed.</param>
[AttributeUsage(AttributeTargets.Method)]
sealed class RuleAttribute(string sentence, float seconds = 0) : Attribute
{
    public string Sentence => sentence;
    public float Seconds => seconds;
}
