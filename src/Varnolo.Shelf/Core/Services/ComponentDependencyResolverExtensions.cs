namespace Varnolo.Core.Services;

internal static class ComponentDependencyResolverExtensions
{
    /// <summary>Does the same as the implicit conversion, where a method reads better.</summary>
    public static ServiceDependencyResolver ToResolver(this Dictionary<Type, IService?> dependencies) => dependencies;
}
