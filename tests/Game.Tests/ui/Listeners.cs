/*
 * Counts the handlers held by an object's delegate fields, so that tests can notice listeners that
 * were never removed.
 */
using System.Reflection;

static class Listeners
{
    /// <summary>Counts those who listen to any event of an object.</summary>
    public static int Of(object thing)
    {
        int count = 0;
        // Reflection doesn't return private fields of base classes, so each class is asked in
        // turn; DeclaredOnly keeps inherited fields from being counted twice.
        for (Type? type = thing.GetType(); type is not null && type != typeof(object); type = type.BaseType)
            foreach (
                FieldInfo field in type.GetFields(
                    BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly
                )
            )
                if (field.FieldType.IsAssignableTo(typeof(Delegate)) && field.GetValue(thing) is Delegate told)
                    count += told.GetInvocationList().Length;
        return count;
    }
}
