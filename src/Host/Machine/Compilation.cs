using System.Reflection;
using System.Runtime.CompilerServices;

namespace Storvane.Host;

/// <summary>
/// Compiles code in the background before it is needed. The runtime compiles each method when it is first called, and the hundreds
/// that a first character or a first menu calls would hold up a frame.
/// </summary>
public static class Compilation
{
    private const BindingFlags All =
        BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static | BindingFlags.DeclaredOnly;

    /// <summary>Compiles what is in these assemblies, one after the other.</summary>
    public static void Begin(params Assembly[] assemblies) => MainThread.LetRun(Task.Run(() => Array.ForEach(assemblies, Compile)));

    internal static void Compile(Assembly assembly)
    {
        foreach (var method in assembly.GetTypes().SelectMany(Methods))
            RuntimeHelpers.PrepareMethod(method.MethodHandle);
    }

    /// <summary>All but imported functions: preparing one would load its native library, which may not be installed.</summary>
    private static IEnumerable<MethodBase> Methods(Type type) => type.ContainsGenericParameters || type.IsSubclassOf(typeof(Delegate))
        ? []
        : type.GetMembers(All).OfType<MethodBase>().Where(method =>
            !method.IsAbstract && !method.ContainsGenericParameters && !method.Attributes.HasFlag(MethodAttributes.PinvokeImpl));
}
